/*
 * Shows two voice composers and a player on one page. Each composer holds its own text and voice
 * state, and what was said is merged into the typed text through withTranscript.
 */
import { useState } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { useJournalStatus } from '#/ui/voice/client.ts';
import { withTranscript } from '#/ui/voice/records.ts';
import { useVoiceInput } from '#/ui/voice/useVoiceInput.ts';
import { VoiceNotePlayer } from '#/ui/voice/VoiceNotePlayer.tsx';
import { VoiceTextComposer } from '#/ui/voice/VoiceTextComposer.tsx';

export default function VoicePage() {
  return (
    <main style={{ display: 'grid', gap: 24, maxWidth: 640, padding: 16 }}>
      <h1>Voice</h1>
      <Composer name="Entry" keep />
      <Composer name="Message" keep={false} />
      <VoiceNotePlayer source="/api/v1/journal/note" duration={75.9} label="Spoken reply" />
    </main>
  );
}

/**
 * The region's label lets a test look for a button within one composer, since both contain buttons
 * of the same names.
 */
function Composer({ name, keep }: { name: string; keep: boolean }) {
  const [text, setText] = useState('');
  // With keep, the recording stays beside its transcript and can be played; without it, only the
  // text remains.
  const voice = useVoiceInput((said) => setText(withTranscript(text, said)), { keep });
  const status = useJournalStatus();
  return (
    <section aria-label={name}>
      <VoiceTextComposer
        text={text}
        onChange={setText}
        onSubmit={() => setText('')}
        voice={voice}
        configured={status.data?.transcription_configured}
        admin
        placeholder={name}
        multiline={keep}
      >
        <Button type="submit">Save</Button>
      </VoiceTextComposer>
    </section>
  );
}
