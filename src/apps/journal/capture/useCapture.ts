import { useState } from 'react';
import { useIsShown } from '#/api/appData.ts';
import { reportFailedSave } from '#/api/failedSaves.ts';
import { rememberUser } from '#/api/tokens.ts';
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
  const isShown = useIsShown();

  const store = async (written: string, textOnly: boolean) => {
    const isSameUser = rememberUser();
    const items = noteItems(written);
    const save = () =>
      create.mutateAsync({ occurred_at: occurredAt ?? new Date().toISOString(), items });
    if (!textOnly && voice.audio?.keep) {
      const asset = await uploadJournalAudio(journal, voice.audio).catch(() => undefined);
      setUploadFailed(asset === undefined);
      if (asset === undefined) {
        if (!isShown.current) {
          const message = 'Could not store the audio. Retry saves your note without it.';
          reportFailedSave({ message, text: written, retry: save, isSameUser });
        }
        return;
      }
      items.push(voiceNoteItem(asset, voice.audio, written));
    }
    // Why it failed is in `create.error`.
    const entry = await save().catch(() => undefined);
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
