import { ApiError } from '#/api/ApiError.ts';

/** The message for any failed request of Chat. */
export function chatErrorText(failure: unknown): string {
  // A request that couldn't be sent fails with a TypeError.
  const isLate = failure instanceof DOMException && failure.name === 'TimeoutError';
  if (failure instanceof TypeError || isLate) {
    return 'Could not reach Ostrel. Check your connection and try again.';
  }
  if (!(failure instanceof ApiError)) return 'Something went wrong. Try again.';
  const { status, detail } = failure;
  if (status === 503) {
    return 'Chat is not set up on this server yet. The AI service needs a DeepSeek API key.';
  }
  if (status === 502) return detail || 'DeepSeek could not answer right now.';
  if (status === 409 && detail?.includes('active run')) {
    return 'Ostrel is still answering in this conversation. Try again in a moment.';
  }
  if (status === 409) return detail || 'This conversation changed. Reload it and try again.';
  if (status === 403 || status === 404) return 'This conversation is no longer available.';
  return detail || `The chat service returned an error (${status}).`;
}

/** For use before another sentence: the server's message may lack its full stop. */
export const asSentence = (text: string): string => (/[.!?…]$/.test(text) ? text : `${text}.`);

/** For a message that wasn't sent: the server's own text comes first. */
export const sendErrorText = (failure: unknown): string =>
  (failure instanceof ApiError && failure.detail) || chatErrorText(failure);
