import { gotNoAnswer, isOffline } from '#/api/senders.ts';

/**
 * For `catch`, after a request that is not among the saves and can't be repeated: if no answer came, it fails
 * with what may have happened. Call it together with the request: without a network, nothing has happened.
 */
export function sayIfUnanswered(mayBe: string) {
  const wasOffline = isOffline();
  return (failure: unknown): never => {
    throw gotNoAnswer(failure) && !wasOffline ? new Error(`No answer came. ${mayBe}`) : failure;
  };
}
