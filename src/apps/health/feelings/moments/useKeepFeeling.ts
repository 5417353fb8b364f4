import { useIsBusy } from '#/api/waiting.ts';
import { useCreateMoment } from '../client.ts';
import type { Feeling } from '../records.ts';

/** One press saves one moment, even if it is a double click. */
export function useKeepFeeling(onKept: (momentUuid: string) => void) {
  const create = useCreateMoment();
  const keep = (feeling: Feeling) => create.mutate(feeling.uuid, ({ uuid }) => onKept(uuid));
  // After a success the buttons are about to go away.
  return { keep, busy: useIsBusy(create, create.isSuccess), write: create };
}
