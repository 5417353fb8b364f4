import { useQueryClient } from '@tanstack/react-query';
import type { Answer } from '#/api/apiRequest.ts';
import {
  notificationSettingsQueryKey,
  profileQueryKey,
  signInSessionsQueryKey,
} from '#/api/iam.ts';
import type { NotificationSettings, SignedInSession, UserProfile } from '#/api/iamRecords.ts';

/** What the sections do to what is known of the user, so that every place shows it at once. */
export function useProfileCache() {
  const cache = useQueryClient();

  const put = <T>(queryKey: readonly string[], change: (known: T | undefined) => T | undefined) => {
    // A read that began before the change would bring the old values back.
    cache.cancelQueries({ queryKey });
    cache.setQueryData<Answer<T>>(queryKey, (answer) => {
      const data = change(answer?.data);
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
      cache.invalidateQueries({ queryKey: signInSessionsQueryKey });
    },
  };
}
