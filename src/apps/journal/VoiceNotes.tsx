/*
 * Draws the recordings that voiceItems finds in an entry, each as a player whose source is built
 * from the journal and the asset id. An entry without recordings draws nothing.
 */
import { Fragment } from 'react';
import { MarkdownView } from '#/ui/markdown/MarkdownView.tsx';
import { VoiceNotePlayer } from '#/ui/voice/VoiceNotePlayer.tsx';
import { journalMediaUrl } from './client.ts';
import { type JournalEntry, voiceItems } from './records.ts';

interface VoiceNotesProps {
  journal: string;
  entry: JournalEntry;
  withTranscripts?: boolean;
}

/** A player for each recording of an entry. */
export function VoiceNotes({ journal, entry, withTranscripts = false }: VoiceNotesProps) {
  // A transcript goes above its own player, and only if the caller asks for it and there is one.
  return voiceItems(entry).map(({ assetId, caption, duration, transcript }) => (
    <Fragment key={assetId}>
      {withTranscripts && transcript && <MarkdownView source={transcript} />}
      <VoiceNotePlayer
        source={journalMediaUrl(journal, assetId)}
        label={caption}
        duration={duration}
      />
    </Fragment>
  ));
}
