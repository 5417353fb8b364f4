import { useState } from 'react';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { withTranscript } from '#/ui/voice/records.ts';
import { useVoiceInput } from '#/ui/voice/useVoiceInput.ts';
import { AudioNotStored, useCreateEntry } from '../client.ts';

/** `at` is when this text was first sent. With it, an entry whose response was lost is recognised. */
const blank = { text: '', at: '' };

/** The draft of an entry about a given time, or about now. */
export function useEntryDraft(occurredAt?: string) {
  const keptAs = occurredAt ? `journal-entry ${occurredAt}` : 'journal-entry';
  return { keptAs, ...useDraft(blank, keptAs) };
}

/** The text and the recording are kept until they are saved, even if the user navigates away. */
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
