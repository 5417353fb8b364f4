/*
 * Renders one entry as a row of either the feed or the search results, depending on whether there
 * is a `match`. A search row shows the snippet of its hit and offers players for voice notes. A
 * feed row shows a preview and the total length of its voice notes instead, and its link carries
 * the data that the scroll memory needs.
 */
import { Link } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { formatMinSec } from '#/ui/dates/clock.ts';
import { MarkedMatches } from '#/ui/page/MarkedMatches.tsx';
import { localTimeLabel } from '../days.ts';
import { entryPath } from '../paths.ts';
import { type JournalEntry, type JournalSearchHit, voiceItems } from '../records.ts';
import { entryPreview, entryTitle } from '../summary.ts';
import { VoiceNotes } from '../VoiceNotes.tsx';
import styles from './feed.module.css';

interface JournalEntryRowProps {
  journal: string;
  entry: JournalEntry;
  /** Undefined for a row of the feed. */
  match: JournalSearchHit | undefined;
  query: string | undefined;
}

export function JournalEntryRow({ journal, entry, match, query }: JournalEntryRowProps) {
  const time = localTimeLabel(entry.occurred_at);
  const voices = voiceItems(entry);
  // A voice note without a duration counts as 0, so the sum covers only the known lengths.
  const seconds = voices.reduce((sum, voice) => sum + (voice.duration ?? 0), 0);
  const length = !match && seconds > 0 ? ` · ${formatMinSec(seconds)}` : '';
  // A preset name wins, and then no length is shown. With neither a preset nor a voice note this
  // is false, and the label is left out.
  const label = entry.preset_name || (voices.length > 0 && `Voice note${length}`);
  // An empty snippet is kept, since `??` only passes over null and undefined. An empty preview
  // does fall back to the transcripts.
  const text =
    match?.snippet ?? (entryPreview(entry) || voices.map((voice) => voice.transcript).join(' '));
  const marked = (plain: string) => (query ? <MarkedMatches text={plain} query={query} /> : plain);
  // The row is inert while its id counts as unsaved, so its link can't be clicked or focused until
  // then.
  return (
    <article aria-label={`Entry at ${time}`} className={styles.entry} inert={isUnsaved(entry.id)}>
      <time dateTime={entry.occurred_at}>{time}</time>
      {label && <p className={styles.label}>{label}</p>}
      <h3 className={styles.title}>
        <Link
          to={entryPath(entry.id)}
          {...(!match && { state: { fromHistory: true }, 'data-group': 'feed' })}
        >
          <span className={styles.read} aria-hidden="true">
            Read ↗
          </span>
          <span className={match ? undefined : styles.twoLines}>{marked(entryTitle(entry))}</span>
        </Link>
      </h3>
      {text.trim() && <p className={styles.preview}>{marked(text)}</p>}
      {match?.matched_in_transcript && <p className={styles.label}>matched in transcript</p>}
      {match && voices.length > 0 && (
        <div className={styles.players}>
          <VoiceNotes journal={journal} entry={entry} />
        </div>
      )}
    </article>
  );
}
