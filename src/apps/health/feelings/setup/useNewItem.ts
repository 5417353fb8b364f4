import { useState } from 'react';
import { useNavigate } from 'react-router';
import { useForm } from '#/ui/fields/useForm.ts';
import { useActOnce } from '#/ui/frame/toldOnce.ts';
import { useCreateDefinition } from '../client.ts';
import { setupItemPath } from '../paths.ts';
import type { FeelingsSetup, NewDefinition, SetupKind } from '../records.ts';
import { newDefinition } from './newDefinition.ts';

/** Has the server create the item that an "Add" button has opened, while one already edits it. */
export function useNewItem<Kind extends SetupKind>(kind: Kind, uuid: string, setup: FeelingsSetup) {
  const navigate = useNavigate();
  const [begunAs] = useState(uuid);
  const form = useForm(() => newDefinition(setup, kind), { keptAs: begunAs });
  const creating = useCreateDefinition(kind, {
    form,
    ifFailed: 'Could not add this to the Feelings set-up.',
    onSaved: (_item, created) =>
      navigate(setupItemPath(kind, created.uuid), { replace: true, state: { begunAs } }),
  });
  useActOnce('begins', () => creating.mutate(form.draft));
  return {
    item: form.draft,
    creating,
    /** One more save, of the same item. */
    change(to: Partial<NewDefinition<Kind>>) {
      form.change(to);
      creating.mutate({ ...form.draft, ...to });
    },
  };
}
