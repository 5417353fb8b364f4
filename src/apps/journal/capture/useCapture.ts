import { useState } from 'react';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { withTranscript } from '#/ui/voice/records.ts';
import { useVoiceInput } from '#/ui/voice/useVoiceInput.ts';
import { AudioNotStored, useCreateEntry } from '../client.ts';

/** `at` is when it was first tried to save this text: by that the entry is known again. */
const blank = { text: '', at: '' };

/** An entry in the making, of the moment that it is about or else of now. */
export function useEntryDraft(occurredAt?: string) {
  const keptAs = occurredAt ? `journal-entry ${occurredAt}` : 'journal-entry';
  return { keptAs, ...useDraft(blank, keptAs) };
}

/** Its text and recording stay until it is saved, also when the user goes elsewhere. */
export function useCapture(journal: string, occurredAt: string | undefined) {
  const { keptAs, draft, change, forget } = useEntryDraft(occurredAt);
  const { text } = draft;
  const [uploadFailed, setUploadFailed] = useState(false);
  const [savedId, setSavedId] = useState<string>();
  const type = (typed: string) => change({ text: typed, at: '' });
  const voice = useVoiceInput((said) => type(withTranscript(text, said)), { keptAs, text });
  const create = useCreateEntry(journal, keptAs, (entry) => {
    forget();
    voice.reset();
    setUploadFailed(false);
    setSavedId(entry.id);
  });

  return {
    text,
    voice,
    create,
    uploadFailed,
    savedId,
    type: (typed: string) => {
      type(typed);
      setSavedId(undefined);
    },
    save: ({ textOnly }: { textOnly: boolean }) => {
      if (!text.trim() || create.isUnderWay || voice.isActive) return;
      const at = occurredAt ?? (draft.at || new Date().toISOString());
      change({ at });
      const audio = !textOnly && voice.audio?.keep ? voice.audio : null;
      create
        .mutateAsync({ occurred_at: at, text: text.trim(), audio })
        .catch((failure) => failure instanceof AudioNotStored && setUploadFailed(true));
    },
    dismissSaved: () => setSavedId(undefined),
  };
}
