/** The records of the identity service, with the server's field names. */
export interface Account {
  id: string;
  name: string;
  display_name: string | null;
  role: string;
  avatar_id: string | null;
}

export interface UserProfile {
  name: string;
  display_name: string | null;
  headline: string;
  about: string;
  avatar_id: string | null;
  email: { address: string; verified: boolean } | null;
  /** A new address that has not been confirmed yet. */
  pending_email: { address: string; expires_at: string } | null;
}

export type ProfileChange = Partial<Pick<UserProfile, 'display_name' | 'headline' | 'about'>>;

/** The maximum number of characters of each profile text. */
export const longestProfileTexts = { display_name: 80, headline: 63, about: 500 } as const;

/** The types accepted as a profile photo, and its maximum size in bytes. */
export const profilePhotoTypes = ['image/jpeg', 'image/png', 'image/webp'];
export const largestProfilePhoto = 2 * 1024 * 1024;

export interface NotificationSettings {
  /** For each kind of notification, whether a copy is sent by e-mail. */
  email_copies: Record<string, boolean>;
}

export interface SignedInSession {
  id: string;
  user_agent: string | null;
  current: boolean;
  last_active_at: string;
}

export interface CustomIcon {
  id: string;
  name: string;
  storage_key: string;
  /** A single-colour shape that takes the colour of the text around it. */
  tintable: boolean;
}

export interface UserListItem {
  id: string;
  name: string;
  role: string;
  is_approved: boolean;
  status: string;
}

/** The name shown for a user. */
export function shownName(user: Pick<Account, 'name' | 'display_name'> | undefined): string {
  return user?.display_name || user?.name || 'User';
}
