import { useRef, useState } from 'react';
import { useNavigate } from 'react-router';
import { useHealthMutation } from '../../client.ts';
import { archiveFeelingsItem } from '../client.ts';
import { setupPath } from '../paths.ts';
import type { SetupKind } from '../records.ts';

/** Edits a feeling, level or tag: each change is shown at once and sends the whole record. */
export function useItemEditor<Item extends { uuid: string }>(
  kind: SetupKind,
  stored: Item,
  saveItem: (body: Omit<Item, 'uuid'>, uuid: string) => Promise<unknown>,
) {
  const navigate = useNavigate();
  const [item, setItem] = useState(stored);
  const latest = useRef(item);
  // A save behind the archiving would bring the item back.
  const isArchiving = useRef(false);
  const scope = `${kind === 'tags' ? 'tag' : 'definition'}-${stored.uuid}`;
  const save = useHealthMutation(({ uuid, ...body }: Item) => saveItem(body, uuid), {
    scope,
    failedAfterLeaving: () => ({ message: 'Could not save the Feelings set-up.', key: scope }),
  });
  const archiving = useHealthMutation(() => archiveFeelingsItem(kind, stored.uuid), { scope });

  return {
    item,
    error: archiving.error ?? save.error,
    isArchiving: archiving.isPending,
    change(patch: Partial<Item>) {
      latest.current = { ...latest.current, ...patch };
      setItem(latest.current);
      if (isArchiving.current) return;
      archiving.reset();
      save.mutate(latest.current);
    },
    archive() {
      if (isArchiving.current) return;
      isArchiving.current = true;
      archiving.mutate(undefined, {
        onSuccess: () => navigate(setupPath, { replace: true }),
        onError: () => {
          isArchiving.current = false;
        },
      });
    },
  };
}
