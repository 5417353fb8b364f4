import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { dismiss, factsOf, type Save } from '#/api/saves.ts';
import { isDialogEntry } from '#/ui/dialogs/dialogEntries.ts';
import { useActOnce } from '#/ui/frame/toldOnce.ts';
import { useCreateDefinition } from '../client.ts';
import { setupItemPath } from '../paths.ts';
import type { FeelingsSetup, NewDefinition, SetupKind } from '../records.ts';
import { newDefinition } from './newDefinition.ts';

/**
 * Has the server create the item that an "Add" button has opened, while one already edits it. Each change is one
 * more save of the same item: what was typed is on the list of saves, whatever becomes of this page.
 */
export function useNewItem<Kind extends SetupKind>(kind: Kind, uuid: string, setup: FeelingsSetup) {
  const navigate = useNavigate();
  const cache = useQueryClient();
  const [form] = useState(() => formOfOne(cache, uuid));
  const [item, setItem] = useState(() => newDefinition(setup, kind));
  const creating = useCreateDefinition(kind, {
    form,
    ifFailed: 'Could not add this to the Feelings set-up.',
    onSaved(saved, { uuid: created }) {
      // The address says that the icon picker is open: another one would close it.
      if (saved !== item || isDialogEntry()) return;
      const state = { begunAs: form.source };
      navigate(setupItemPath(kind, created), { replace: true, state });
    },
  });
  const send = (newest: NewDefinition<Kind>) => {
    setItem(newest);
    // Its failure is in `creating`.
    creating.mutateAsync(newest).catch(() => {});
  };
  useActOnce('begins', () => send(item));
  return {
    item,
    creating,
    change: (to: Partial<NewDefinition<Kind>>) => send({ ...item, ...to }),
  };
}

/** Tells each save which one it follows. */
const formOfOne = (cache: QueryClient, source: string) => ({
  source,
  staysOpen: false,
  isLeftOver: false,
  save: undefined as Save | undefined,
  take() {
    if (!this.save) return {};
    const { id, call, memory } = factsOf(this.save);
    if (this.save.state.status === 'error') dismiss(cache, this.save);
    return { ...memory, unanswered: memory.lastSent ?? call?.sent, follows: id };
  },
  took(save: Save) {
    this.save = save;
  },
  hasMore: () => false,
  discard() {},
});
