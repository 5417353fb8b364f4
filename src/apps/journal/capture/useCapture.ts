import { useState } from 'react';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { useForm } from '#/ui/fields/useForm.ts';
import { useSpokenText } from '#/ui/voice/useSpokenText.ts';
import { useCreateEntry } from '../client.ts';

const keptAs = (occurredAt?: string) =>
  occurredAt ? `journal-entry ${occurredAt}` : 'journal-entry';

/** The text of an entry about a given time, or about now. */
export const useEntryForm = (occurredAt?: string) =>
  useForm({ text: '' }, { keptAs: keptAs(occurredAt), staysOpen: true });

/** The text and the recording are kept until they are saved, even if the user navigates away. */
export function useCapture(journal: string, occurredAt: string | undefined) {
  const [savedId, setSavedId] = useState<string>();
  const form = useEntryForm(occurredAt);
  const create = useCreateEntry(journal, occurredAt && toIsoDate(occurredAt), {
    form,
    onSaved: (_sent, entry) => setSavedId(entry.id),
  });
  const spoken = useSpokenText(form, keptAs(occurredAt), create);
  const { text, voice } = spoken;
  const { error, variables } = create;

  return {
    ...spoken,
    create,
    savedId,
    type: (typed: string) => {
      spoken.type(typed);
      setSavedId(undefined);
    },
    save: ({ textOnly }: { textOnly: boolean }) => {
      if (!text.trim() || voice.isActive) return;
      const now = error ? variables.occurred_at : new Date().toISOString();
      create.mutate({ occurred_at: occurredAt ?? now, ...spoken.take(textOnly) });
    },
    dismissSaved: () => setSavedId(undefined),
  };
}
