/*
 * Gives components the functions that change or reread the cached profile, notification settings
 * and sign-in sessions. Changes go through `put`, which cancels running queries for the key and
 * then rewrites its data. Where other data depends on the change, or the server should confirm it,
 * an invalidation follows.
 */
import { useQueryClient } from '@tanstack/react-query';
import type { Answer } from '#/api/apiRequest.ts';
import {
  notificationSettingsQueryKey,
  profileQueryKey,
  signInSessionsQueryKey,
} from '#/api/iam.ts';
import type { NotificationSettings, SignedInSession, UserProfile } from '#/api/iamRecords.ts';

/** Updates the cached data of the user, so that a change shows everywhere at once. */
export function useProfileCache() {
  const cache = useQueryClient();

  const put = <T>(queryKey: readonly string[], change: (known: T | undefined) => T | undefined) => {
    // A query that started before the change would restore the old values.
    cache.cancelQueries({ queryKey });
    cache.setQueryData<Answer<T>>(queryKey, (answer) => {
      const data = change(answer?.data);
      // With undefined, `setQueryData` leaves the cache as it is, so no entry is made up for data
      // that was never loaded.
      return data === undefined ? undefined : { data };
    });
  };
  const readUserAgain = () => cache.invalidateQueries({ queryKey: ['current-user'] });

  return {
    setProfile: (answer: Answer<UserProfile>) => {
      put<UserProfile>(profileQueryKey, () => answer.data);
      readUserAgain();
    },
    updateProfile: (fields: Partial<UserProfile>) => {
      // Merges only into a known profile, as the changed fields alone would make an incomplete
      // one.
      put<UserProfile>(profileQueryKey, (known) => known && { ...known, ...fields });
      readUserAgain();
    },
    refreshProfile: () => cache.invalidateQueries({ queryKey: profileQueryKey }),
    changeNotificationSettings: (changed: NotificationSettings['email_copies']) =>
      put<NotificationSettings>(
        notificationSettingsQueryKey,
        (known) => known && { email_copies: { ...known.email_copies, ...changed } },
      ),
    refreshNotificationSettings: () =>
      cache.invalidateQueries({ queryKey: notificationSettingsQueryKey }),
    keepSessions: (isKept: (session: SignedInSession) => boolean) => {
      put<SignedInSession[]>(signInSessionsQueryKey, (known) => known?.filter(isKept));
      // Must follow `put`, whose `cancelQueries` would otherwise stop this new request. The
      // filtered list shows until the answer arrives.
      cache.invalidateQueries({ queryKey: signInSessionsQueryKey });
    },
  };
}
