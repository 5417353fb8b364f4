import type { KeyboardEvent } from 'react';
import { useJournalStatus } from '#/ui/voice/client.ts';
import { useVoiceInput } from '#/ui/voice/useVoiceInput.ts';

/** Dictation, by button or Ctrl+M. Only the words are kept, never the audio. */
export function useDictation(unavailable: boolean, onSaid: (text: string) => void) {
  const configured = useJournalStatus().data?.transcription_configured;
  const voice = useVoiceInput((text) => text.trim() && onSaid(text));

  return {
    voice,
    button: {
      configured,
      disabled: unavailable || voice.isActive || voice.state === 'unsupported',
      onClick: voice.start,
    },
    onKeyDown(event: KeyboardEvent) {
      if (!event.ctrlKey || event.altKey || event.key.toLowerCase() !== 'm') return;
      if (!configured || unavailable) return;
      event.preventDefault();
      if (event.repeat) return;
      if (voice.state === 'recording') voice.stop();
      else if (!voice.isActive) voice.start();
    },
  };
}
