/*
 * Turns each operation of the identity service into one `apiRequest`, and wraps some of the reads
 * in query hooks. A query key is the path of its request, so the two have to change together. The
 * reads accept an `AbortSignal`, which the hooks take from the query library; the writes accept
 * none. No function here stores tokens or updates the query cache: the answer goes back to the
 * caller, who has to do both.
 */
import { useQuery } from '@tanstack/react-query';
import { type Answer, apiRequest, type PagedResult } from './apiRequest.ts';
import type {
  Account,
  CustomIcon,
  NotificationSettings,
  SignedInSession,
  UserListItem,
  UserProfile,
} from './iamRecords.ts';
import { apiUrl } from './serverBase.ts';
import { serverPath } from './serverPath.ts';
import type { TokenPair } from './tokens.ts';

/**
 * Has no slash at the end, so each use adds its own: the list of users is at `/api/v1/iam/user/`,
 * the account at `/api/v1/iam/user/me`. The two image paths below spell it out again and have to
 * be changed with it.
 */
const user = '/api/v1/iam/user';

// Sign-in, sign-up and e-mail confirmation

export const verifyEmail = (data: { token: string }) =>
  apiRequest<unknown>({ url: '/api/v1/iam/auth/email/verify', method: 'POST', data });

export interface SignUp {
  username: string;
  email: string;
  password: string;
}
export const passwordSignUp = (data: SignUp) =>
  apiRequest<unknown>({ url: '/api/v1/iam/auth/password/sign-up', method: 'POST', data });

export interface SignIn {
  /** A user name or an e-mail address. */
  login: string;
  password: string;
}
/**
 * Only returns the token pair inside the answer. The user counts as signed in once the caller has
 * stored it.
 */
export const passwordSignIn = (data: SignIn) =>
  apiRequest<Answer<TokenPair>>({
    url: '/api/v1/iam/auth/password/sign-in',
    method: 'POST',
    data,
  });

// Users, account and profile

export const listUsers = (params: { page: number; page_size: number }, signal?: AbortSignal) =>
  apiRequest<Answer<PagedResult<UserListItem>>>({ url: `${user}/`, method: 'GET', params, signal });

export const getAccount = (signal?: AbortSignal) =>
  apiRequest<Answer<Account>>({ url: `${user}/me`, method: 'GET', signal });

export const getProfile = (signal?: AbortSignal) =>
  apiRequest<Answer<UserProfile>>({ url: `${user}/me/profile`, method: 'GET', signal });
// A query key is a list: a single path if it takes no parameters. Other code relies on this form.
export const profileQueryKey = [`${user}/me/profile`] as const;
/**
 * The options are spread last, so a `staleTime` given here wins over the default of the query
 * client. Without options the spread adds nothing.
 */
export const useProfileQuery = (options?: { staleTime: number }) =>
  useQuery({ queryKey: profileQueryKey, queryFn: ({ signal }) => getProfile(signal), ...options });

export const uploadAvatar = (file: Blob) =>
  apiRequest<Answer<UserProfile>>({
    url: `${user}/me/avatar`,
    method: 'PUT',
    data: { file },
  });

export const deleteAvatar = () => apiRequest<void>({ url: `${user}/me/avatar`, method: 'DELETE' });

/** A list with one item, like the query keys. */
export const avatarImagePath = (avatarId: string) =>
  [serverPath`/api/v1/iam/user/avatars/${avatarId}`] as const;
export const getAvatarUrl = (avatarId: string) => apiUrl(avatarImagePath(avatarId)[0]);

// E-mail address and password

export interface EmailChange {
  address: string;
  current_password: string;
}
/**
 * Answers with the whole profile, where an address that still has to be confirmed is in
 * `pending_email` and not in `email`.
 */
export const changeEmail = (data: EmailChange) =>
  apiRequest<Answer<UserProfile>>({ url: `${user}/me/email`, method: 'POST', data });

export const resendEmailVerification = () =>
  apiRequest<unknown>({ url: `${user}/me/email/resend`, method: 'POST' });

export interface PasswordChange {
  current_password: string;
  new_password: string;
}
export const changePassword = (data: PasswordChange) =>
  apiRequest<unknown>({ url: `${user}/me/password`, method: 'POST', data });

// Notification settings

export const getNotificationSettings = (signal?: AbortSignal) =>
  apiRequest<Answer<NotificationSettings>>({
    url: `${user}/me/notification-settings`,
    method: 'GET',
    signal,
  });
export const notificationSettingsQueryKey = [`${user}/me/notification-settings`] as const;
export const useNotificationSettingsQuery = () =>
  useQuery({
    queryKey: notificationSettingsQueryKey,
    // The library aborts this signal when the query is cancelled, which then also ends the
    // request.
    queryFn: ({ signal }) => getNotificationSettings(signal),
  });

// Custom icons

export const listCustomIcons = (signal?: AbortSignal) =>
  apiRequest<Answer<CustomIcon[]>>({ url: `${user}/me/custom-icons`, method: 'GET', signal });
export const customIconsQueryKey = [`${user}/me/custom-icons`] as const;

/**
 * `tintable` may be left out here, although a stored `CustomIcon` always has it.
 */
export interface NewCustomIcon {
  file: Blob;
  name: string;
  tintable?: boolean;
}

/** A list with one item, like the query keys. */
export const customIconImagePath = (storageKey: string) =>
  [serverPath`/api/v1/iam/user/custom-icons/${storageKey}`] as const;
/**
 * Takes the `storage_key` of an icon, not its `id`; both are strings, so the compiler does not
 * notice a mix-up. The path is the only item of its list, hence the `[0]`.
 */
export const getCustomIconUrl = (storageKey: string) => apiUrl(customIconImagePath(storageKey)[0]);

// Signed-in devices

export const listSignInSessions = (signal?: AbortSignal) =>
  apiRequest<Answer<SignedInSession[]>>({ url: `${user}/me/sessions`, method: 'GET', signal });
export const signInSessionsQueryKey = [`${user}/me/sessions`] as const;
export const useSignInSessionsQuery = () =>
  useQuery({
    queryKey: signInSessionsQueryKey,
    queryFn: ({ signal }) => listSignInSessions(signal),
  });
