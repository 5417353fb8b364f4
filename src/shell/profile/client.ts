import { useWrite, type WriteOptions } from '#/api/appData.ts';
import {
  cancelEmailChange,
  changeEmail,
  changePassword,
  deleteAvatar,
  getAvatarUrl,
  profileQueryKey,
  resendEmailVerification,
  revokeOtherSessions,
  revokeSession,
  uploadAvatar,
} from '#/api/iam.ts';
import { useToast } from '#/ui/page/ToastProvider.tsx';
import type { Crop } from './photo/crop.ts';
import { avatarFile, cropAvatar } from './photo/photoFile.ts';
import { useProfileCache } from './useProfileCache.ts';

/**
 * A change of the account. `done` updates the cached user and shows a notice on the page. `failed` is the
 * message that the shell shows if no visible component shows the failure.
 */
function useAccountWrite<Sent, Answered>(
  request: (sent: Sent) => Promise<Answered>,
  failed: string,
  done: (account: ReturnType<typeof useAccountPieces>, answer: Answered) => void,
  options?: Partial<WriteOptions<Sent, Answered>>,
) {
  const account = useAccountPieces();
  return useWrite(request, {
    changes: [],
    failedAfterLeaving: () => ({ message: failed }),
    onSaved: (_sent, answer) => done(account, answer),
    ...options,
  });
}

const useAccountPieces = () => ({ ...useProfileCache(), notify: useToast() });

export const useChangePassword = () =>
  useAccountWrite(changePassword, "Couldn't change your password.", (account) => {
    account.keepSessions(({ current }) => current);
    account.notify('Password changed. Other devices were signed out');
  });

export const useChangeEmail = () =>
  useAccountWrite(changeEmail, "Couldn't send the link to your new address.", (account, answer) => {
    account.setProfile(answer);
    account.notify('Confirmation link sent');
  });

export const useResendLink = () =>
  useAccountWrite(
    resendEmailVerification,
    "Couldn't send the link again.",
    ({ notify }) => notify('Link sent again'),
    // The new link may have a later expiry; if the request fails, the change has expired or was cancelled.
    { changes: profileQueryKey, rereadsAfterFailure: true, waitsForReads: false },
  );

export const useCancelEmailChange = (hasEmail: boolean) =>
  useAccountWrite(cancelEmailChange, "Couldn't cancel the change.", (account) => {
    account.updateProfile({ pending_email: null });
    account.notify(hasEmail ? 'Email change cancelled' : 'Email address removed');
  });

export const useSignOutDevice = (id: string, label: string) =>
  useAccountWrite(
    () => revokeSession(id),
    "Couldn't sign out that device.",
    (account) => {
      account.keepSessions((session) => session.id !== id);
      account.notify(`Signed out of ${label}`);
    },
  );

export const useSignOutOthers = () =>
  useAccountWrite(revokeOtherSessions, "Couldn't sign out the other devices.", (account) => {
    account.keepSessions(({ current }) => current);
    account.notify('Signed out of all other devices');
  });

export const useSavePhoto = () =>
  useAccountWrite(
    async (part: { picture: HTMLImageElement; crop: Crop }) =>
      uploadPhoto(await cropAvatar(part.picture, part.crop)),
    "Couldn't upload your photo.",
    (account, answer) => {
      account.setProfile(answer);
      account.notify('Photo updated');
    },
  );

/** The photo can be restored while the notice is shown. */
export function useRemovePhoto() {
  const putBack = useAccountWrite(uploadPhoto, "Couldn't restore your photo.", (account, answer) =>
    account.setProfile(answer),
  );
  return useAccountWrite(
    async (avatarId: string) => {
      const photo = await readPhoto(avatarId);
      await deleteAvatar();
      return photo;
    },
    "Couldn't remove your photo. Try again.",
    (account, photo) => {
      account.updateProfile({ avatar_id: null });
      account.notify('Photo removed', photo ? () => putBack.mutate(photo) : undefined);
    },
  );
}

const uploadPhoto = (photo: Blob) => uploadAvatar(avatarFile(photo));

async function readPhoto(avatarId: string): Promise<Blob | null> {
  try {
    const answer = await fetch(getAvatarUrl(avatarId));
    return answer.ok ? await answer.blob() : null;
  } catch {
    return null;
  }
}
