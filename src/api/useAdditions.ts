import { type MutationKey, useMutationState } from '@tanstack/react-query';

/**
 * New entries that are on their way into a list, so that each is seen at its press: those that the list,
 * of this `length`, doesn't have yet. `next` is the place of one more. The `mutationKey` of its save must
 * be this `key`, followed by that place.
 */
export function useAdditions<Sent>(key: MutationKey, length: number) {
  const additions = useMutationState({
    filters: { mutationKey: key, status: 'pending' },
    select: ({ mutationId, options, state: { variables, submittedAt } }) => ({
      id: `addition ${mutationId}`,
      sent: variables as Sent,
      place: Number(options.mutationKey?.at(-1)),
      pressedAt: submittedAt,
    }),
  }).filter(({ place }) => place > length);
  return { additions, next: length + additions.length + 1 };
}
