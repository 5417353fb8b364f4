/*
 * Turns a failed save into a sentence for the user. `saveErrorText` always gives one, while
 * `refusalText` gives undefined when it knows no reason, so that a caller can choose its own
 * fallback. The status is looked at first: conflicts and missing records have their own texts, and
 * only other statuses below 500 go to the table of codes.
 */
import { ApiError } from '#/api/ApiError.ts';

/** The message for a failed save in Health. */
export function saveErrorText(failure: unknown): string {
  // Both false, for an error that isn't an `ApiError`, and undefined, for an unknown reason, fall
  // through to the general text.
  return (failure instanceof ApiError && refusalText(failure)) || 'Could not save. Try again.';
}

/** Why the server refused, if it gave a known reason. */
export function refusalText(failure: ApiError): string | undefined {
  const { status, detail } = failure;
  // This comes before the table lookup, so a 409 is worded by `conflictText` whatever its code.
  if (status === 409) return conflictText(failure);
  if (status === 404) return 'This was deleted somewhere else.';
  return status < 500 && isErrorCode(detail) ? healthErrorTexts[detail] : undefined;
}

/** The open episode that prevented a new one, as the server describes it; null for other failures. */
export function openEpisodeOf(failure: unknown): { uuid?: string; placeName?: string } | null {
  if (!(failure instanceof ApiError) || failure.status !== 409) return null;
  if (failure.code !== 'open_episode_exists') return null;
  // The cast checks nothing at run time, so the inner fields stay unknown until the typeof tests
  // below; a value that isn't a string becomes undefined.
  const { event, place } = failure.body as {
    event?: { uuid?: unknown } | null;
    place?: { name?: unknown } | null;
  };
  return {
    uuid: typeof event?.uuid === 'string' ? event.uuid : undefined,
    placeName: typeof place?.name === 'string' ? place.name : undefined,
  };
}

function conflictText(failure: ApiError): string {
  const open = openEpisodeOf(failure);
  if (!open) {
    return 'This changed somewhere else, for example in Chat. Refresh the page and try again.';
  }
  // A null place or an empty name gives the general sentence; "Left wrist" gives "Left wrist is
  // still going."
  return open.placeName
    ? `${open.placeName} is still going.`
    : 'This symptom already has an open episode. End it in Symptoms first.';
}

/** Keyed by the code that the server gives as the detail of a refusal. */
export const healthErrorTexts = {
  treatment_not_due: 'This treatment is not due on this day.',
  unknown_place: 'Choose a saved place.',
  day_in_future: 'Choose today or an earlier day.',
  several_open_episodes: 'End the other episodes before turning this off.',
  place_required: 'Choose a place.',
  invalid_photo: 'Choose a photo.',
  place_group_not_found: 'Choose a Where group from this symptom.',
  too_many_groups: 'Choose an existing Where group.',
  photo_too_large: 'Choose a photo up to 20 MiB.',
  used_at_in_future: 'The use time is in the future.',
  used_at_before_episode: 'The use must be at or after the episode started.',
  used_at_after_episode: 'The use must be at or before the episode ended.',
  started_at_in_future: 'The start time is in the future.',
  ended_at_in_future: 'The end time is in the future.',
  ended_before_started: 'It cannot end before it started.',
  ended_at_required: 'Enter when it ended.',
  sleep_too_long: 'Sleep can last at most 24 hours. Check both times.',
  symptom_archived: 'This symptom is archived. Restore it on its symptom page.',
  duplicate_symptom_name: 'You already have a symptom with that name.',
} as const;

export type HealthErrorCode = keyof typeof healthErrorTexts;

/**
 * `Object.hasOwn` leaves out inherited names such as "constructor", which `in` would accept and
 * which would then yield a function instead of a text.
 */
const isErrorCode = (detail: string | null): detail is HealthErrorCode =>
  detail !== null && Object.hasOwn(healthErrorTexts, detail);
