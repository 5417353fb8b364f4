/*
 * Turns a failed save into a sentence for the user, using the server's reason where there is one
 * and the caller's fallback otherwise.
 */
import { ApiError, errorText } from '#/api/ApiError.ts';

/** The message for a failed save of a medicine. */
export const medicineErrorText = (failure: unknown, fallback: string): string =>
  failure instanceof ApiError
    ? (medicineRefusalText(failure) ?? fallback)
    : errorText(failure, fallback);

/** Why the server refused, if it gave a reason. */
export function medicineRefusalText({ status, detail }: ApiError): string | undefined {
  // Comes before the look at `detail`, which makes no difference once the medicine is gone.
  if (status === 404) return 'This was deleted somewhere else.';
  if (status !== 422 || !detail) return undefined;
  const known = medicineErrorTexts.get(detail);
  // A detail with a capital, a space or punctuation is taken for a sentence and shown as it is.
  if (known || !/^[a-z\d_]+$/.test(detail)) return known ?? detail;
  // Only unknown codes get here: `too_many_2` becomes "too many 2".
  return `The server did not accept this (${detail.replaceAll('_', ' ')}).`;
}

/**
 * Being a Map, it finds nothing for a detail such as `constructor`, which a plain object would
 * inherit.
 */
const medicineErrorTexts = new Map([
  ['invalid_schedule', 'The schedule is not valid. Check the days, the dates and each time.'],
  ['not_scheduled', 'That dose is not on the schedule for this day. Reload and try again.'],
  ['invalid_timezone', 'The server does not know this device’s time zone.'],
  ['invalid_status', 'A medicine without a set time can only be logged as taken.'],
  ['invalid_amount', 'A pack must hold at least a quarter.'],
]);

export const notFoundText = 'This medicine could not be found. It may have been deleted.';
