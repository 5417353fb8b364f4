import type { Answer } from '#/api/apiRequest.ts';
import { change, recordSender, remove, request } from '#/api/calls.ts';
import {
  changeEmail,
  changePassword,
  deleteAvatar,
  type EmailChange,
  getAvatarUrl,
  getNotificationSettings,
  getProfile,
  notificationSettingsQueryKey,
  type PasswordChange,
  profileQueryKey,
  resendEmailVerification,
  signInSessionsQueryKey,
  uploadAvatar,
  useNotificationSettingsQuery,
} from '#/api/iam.ts';
import type { NotificationSettings, ProfileChange, UserProfile } from '#/api/iamRecords.ts';
import type { Edit } from '#/api/merging.ts';
import { gotNoAnswer, repeatIfUnanswered } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useChanges } from '#/api/useChanges.ts';
import { useSave, useWork } from '#/api/useSave.ts';
import { useToast } from '#/ui/page/ToastProvider.tsx';
import { sayIfUnanswered } from '../unanswered.ts';
import { emailCopyKinds } from './notifications/emailCopyKinds.ts';
import type { Crop } from './photo/crop.ts';
import { avatarFile, cropAvatar } from './photo/photoFile.ts';

const [profile] = profileQueryKey;
const [sessions] = signInSessionsQueryKey;
const [notifications] = notificationSettingsQueryKey;

/** The shell shows the user's name and photo on every page. */
const ofProfile = [profileQueryKey, ['current-user']];

/** What is done, for a notice on the page; and what the shell says if it failed. */
function useTold(
  done: string,
  message: string,
  changes: readonly (string | readonly string[])[] = ofProfile,
) {
  const notify = useToast();
  return { changes, ifFailed: message, onSaved: () => notify(done) };
}

type ProfileTexts = Required<ProfileChange>;

/** The profile's texts save themselves. */
export const useSaveProfile = () =>
  useSave(
    (edit: Edit<ProfileTexts>) =>
      change<UserProfile>({ url: profile, method: 'PATCH', ...edit, texts: ['about'] }),
    {
      source: profile,
      changes: ofProfile,
      store: (data, _edit, cache) => cache.setQueryData(profileQueryKey, { data }),
      ifFailed: 'Could not save your profile.',
      textOf: ({ from, to }) => (to.about === from.about ? undefined : to.about),
    },
  );

// What is typed for these two holds the password, so it stays on this page.

export const useChangePassword = () =>
  useWork(
    (change: PasswordChange) =>
      changePassword(change).catch(
        sayIfUnanswered(
          'Your password may have been changed after all: if the current one is refused now, it was.',
        ),
      ),
    useTold(
      'Password changed. Other devices were signed out',
      "Couldn't change your password.",
      signInSessionsQueryKey,
    ),
  );

export const useChangeEmail = () =>
  useWork(
    sendLink,
    useTold('Confirmation link sent', "Couldn't send the link to your new address."),
  );

async function sendLink(change: EmailChange): Promise<void> {
  const ifUnanswered = sayIfUnanswered('The link may have been sent.');
  try {
    await changeEmail(change);
  } catch (failure) {
    if (!gotNoAnswer(failure)) throw failure;
    const { data } = await getProfile().catch(ifUnanswered);
    // An address can only be entered while none waits for its link.
    if (data.pending_email?.address.toLowerCase() !== change.address.toLowerCase()) throw failure;
  }
}

/** The new link may have a later expiry; if this fails, the change has expired or was cancelled. */
export const useResendLink = () =>
  useWork(
    () => resendEmailVerification().catch(sayIfUnanswered('The link may have been sent.')),
    useTold('Link sent again', "Couldn't send the link again.", profileQueryKey),
  );

export const useCancelEmailChange = (hasEmail: boolean) =>
  useSave(
    () => remove('/api/v1/iam/user/me/email/pending'),
    useTold(
      hasEmail ? 'Email change cancelled' : 'Email address removed',
      "Couldn't cancel the change.",
    ),
  );

const sessionPath = (id: string) => sessions + serverPath`/${id}`;

// With a `source`, the button stays pressed until the server has done it, also for who comes back.

export const useSignOutDevice = (id: string, label: string) =>
  useSave(() => remove(sessionPath(id)), {
    source: sessionPath(id),
    ...useTold(`Signed out of ${label}`, "Couldn't sign out that device.", signInSessionsQueryKey),
  });

export const useSignOutOthers = () =>
  useSave(() => request({ url: `${sessions}/revoke-others`, method: 'POST', isRepeatable: true }), {
    source: sessions,
    ...useTold(
      'Signed out of all other devices',
      "Couldn't sign out the other devices.",
      signInSessionsQueryKey,
    ),
  });

export const useSavePhoto = () =>
  useWork(
    async ({ picture, crop }: { picture: HTMLImageElement; crop: Crop }) =>
      uploadPhoto(await cropAvatar(picture, crop)),
    useTold('Photo updated', "Couldn't upload your photo."),
  );

/** The photo can be restored while the notice is shown. */
export function useRemovePhoto() {
  const notify = useToast();
  const putBack = useWork(uploadPhoto, {
    changes: ofProfile,
    ifFailed: "Couldn't restore your photo.",
  });
  return useWork(
    async (avatarId: string) => {
      const photo = await readPhoto(avatarId);
      await repeatIfUnanswered(deleteAvatar);
      return photo;
    },
    {
      changes: ofProfile,
      ifFailed: "Couldn't remove your photo. Try again.",
      onSaved: (_sent, photo) =>
        notify('Photo removed', photo ? () => putBack.mutate(photo) : undefined),
    },
  );
}

const uploadPhoto = (photo: Blob) => repeatIfUnanswered(() => uploadAvatar(avatarFile(photo)));

async function readPhoto(avatarId: string): Promise<Blob | null> {
  try {
    const answer = await fetch(getAvatarUrl(avatarId));
    return answer.ok ? await answer.blob() : null;
  } catch {
    return null;
  }
}

type EmailCopies = NotificationSettings['email_copies'];

/** A kind that was never set is off. */
const neverSet = Object.fromEntries(emailCopyKinds.map(({ key }) => [key, false]));

const changeCopies = recordSender(
  'profile/change-email-copies',
  (_edit: Edit<EmailCopies>) => ({
    read: async () => ({ ...neverSet, ...(await getNotificationSettings()).data.email_copies }),
    put: (email_copies) => ({ url: notifications, method: 'PUT', data: { email_copies } }),
  }),
  { aboutOf: () => notifications },
);

/** Which messages are also sent by email. Each press shows at once; one that failed stays on view too. */
export function useEmailCopies() {
  const read = useNotificationSettingsQuery();
  const changes = useChanges<Answer<NotificationSettings>, Edit<EmailCopies>>(
    read.data ?? { data: { email_copies: {} } },
    changeCopies,
    {
      of: notificationSettingsQueryKey,
      changes: notificationSettingsQueryKey,
      draw: withCopies,
      ifFailed: 'Could not save which messages are sent by email.',
    },
  );
  const { data } = changes.failures.reduce((all, { sent }) => withCopies(all, sent), changes.shown);
  return {
    read,
    shown: data,
    saving: changes,
    set: (kind: string, on: boolean) =>
      changes.mutate({ from: { [kind]: !on }, to: { [kind]: on } }),
  };
}

const withCopies = (
  { data: { email_copies } }: Answer<NotificationSettings>,
  { to }: Edit<EmailCopies>,
) => ({ data: { email_copies: { ...email_copies, ...to } } });
