import { type MutationKey, useMutationState } from '@tanstack/react-query';

/** What is sent notes how long its list then is. */
export interface Addition {
  place: number;
}

/**
 * New entries that are on their way into a list, so that each is seen at its press: those that the list,
 * of this `length`, doesn't have yet. `next` is the `place` of one more.
 */
export function useAdditions<Sent extends Addition>(mutationKey: MutationKey, length: number) {
  const additions = useMutationState({
    filters: { mutationKey, status: 'pending' },
    select: ({ mutationId, state: { variables, submittedAt } }) => ({
      id: `addition ${mutationId}`,
      sent: variables as Sent,
      pressedAt: submittedAt,
    }),
  }).filter(({ sent }) => sent.place > length);
  return { additions, next: { place: length + additions.length + 1 } };
}
