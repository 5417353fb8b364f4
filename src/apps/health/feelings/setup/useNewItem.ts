import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { dismiss, factsOf, type Save } from '#/api/saves.ts';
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
  });
  const { uuid: created = uuid } = Object(form.save?.state.data);
  const isChoosing = Boolean(useLocation().state?.iconPicker);
  useEffect(() => {
    // The address says that the icon picker is open: another one would close it.
    if (created === uuid || isChoosing) return;
    navigate(setupItemPath(kind, created), { replace: true, state: { begunAs: uuid } });
  }, [kind, uuid, created, isChoosing, navigate]);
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
