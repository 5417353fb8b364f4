import { useState } from 'react';
import { withTranscript } from '#/ui/voice/records.ts';
import { useVoiceInput } from '#/ui/voice/useVoiceInput.ts';
import { uploadJournalAudio, useCreateEntry } from '../client.ts';
import { noteItems, voiceNoteItem } from '../records.ts';

/** An entry in the making. Its text and recording stay until it is saved. */
export function useCapture(journal: string, occurredAt: string | undefined) {
  const [text, setText] = useState('');
  const [isSaving, setIsSaving] = useState(false);
  const [uploadFailed, setUploadFailed] = useState(false);
  const [savedId, setSavedId] = useState<string>();
  const voice = useVoiceInput((said) => setText((typed) => withTranscript(typed, said)));
  const create = useCreateEntry(journal);

  const store = async (written: string, textOnly: boolean) => {
    const items = noteItems(written);
    if (!textOnly && voice.audio?.keep) {
      const asset = await uploadJournalAudio(journal, voice.audio).catch(() => undefined);
      setUploadFailed(asset === undefined);
      if (asset === undefined) return;
      items.push(voiceNoteItem(asset, voice.audio, written));
    }
    const occurred_at = occurredAt ?? new Date().toISOString();
    // Why it failed is in `create.error`.
    const entry = await create.mutateAsync({ occurred_at, items }).catch(() => undefined);
    if (!entry) return;
    setText('');
    voice.reset();
    setUploadFailed(false);
    setSavedId(entry.id);
  };

  return {
    text,
    voice,
    isSaving,
    uploadFailed,
    savedId,
    error: create.error,
    type: (typed: string) => {
      setText(typed);
      setSavedId(undefined);
    },
    save: async ({ textOnly }: { textOnly: boolean }) => {
      if (!text.trim() || isSaving || voice.isActive) return;
      setIsSaving(true);
      await store(text.trim(), textOnly);
      setIsSaving(false);
    },
    dismissSaved: () => setSavedId(undefined),
  };
}
