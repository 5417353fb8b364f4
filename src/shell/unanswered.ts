import { gotNoAnswer } from '#/api/senders.ts';

/**
 * For `catch`, after a request that is not among the saves and can't be repeated: if no answer came, it fails
 * with what may have happened.
 */
export const sayIfUnanswered =
  (mayBe: string) =>
  (failure: unknown): never => {
    throw gotNoAnswer(failure) ? new Error(`No answer came. ${mayBe}`) : failure;
  };
