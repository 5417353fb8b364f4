import { useState } from 'react';
import { useIsBusy } from '#/api/waiting.ts';
import { useCreateMoment } from '../client.ts';
import type { Feeling } from '../records.ts';

/** One press saves one moment, even if it is a double click. */
export function useKeepFeeling(onKept: (momentUuid: string) => void) {
  const create = useCreateMoment();
  // The buttons are about to go away.
  const [isOpening, setOpening] = useState(false);
  const keep = (feeling: Feeling) =>
    create.mutateAndOpen(feeling.uuid, ({ uuid }) => {
      setOpening(true);
      onKept(uuid);
    });
  return { keep, busy: useIsBusy(create, isOpening), saving: create };
}
