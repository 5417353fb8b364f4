import { randomUUID } from 'node:crypto';
import type { Account, UserProfile } from '#/api/iamRecords.ts';
import { found, Refusal, type Request, type Services } from '../family.ts';
import { userOf } from '../requests.ts';
import type { Store } from '../store.ts';
import { hashPassword, isPassword } from './secrets.ts';

/** A user as stored by the server. */
export interface User extends Account, Pick<UserProfile, 'headline' | 'about' | 'email'> {
  /** An address that isn't confirmed yet. */
  pending_email?: { address: string; expires_at: string; token_digest: string } | null;
  /** Empty if the user can't sign in with a password. */
  password_hash: string;
  is_approved: boolean;
  status: 'active' | 'pending';
  created_at: string;
}

export const usersOf = (store: Store) => store.records<User>('users', 'server');

/** The user who sent a request. */
export const senderOf = (c: Request, store: Store): User =>
  found(usersOf(store).get(userOf(c)), 'User');

export const changeUser = (store: Store, user: User, changes: Partial<User>): User =>
  usersOf(store).save(user.id, { ...user, ...changes });

/** Protects changes that must not be possible on a lost or borrowed device. */
export function requirePassword(user: User, password: string): void {
  if (!isPassword(password, user.password_hash)) {
    throw new Refusal(403, 'This is not your current password');
  }
}

/** Finds a user by name or e-mail address. */
export const userByLogin = (store: Store, login: string): User | undefined =>
  usersOf(store)
    .list()
    .find(({ name, email }) =>
      [name, email?.address].some((known) => known?.toLowerCase() === login.toLowerCase()),
    );

export function createUser(
  { store, now }: Services,
  { username, password }: { username: string; password: string | null },
  rights: Pick<User, 'role' | 'is_approved' | 'status'>,
): User {
  const user: User = {
    id: randomUUID(),
    name: username,
    display_name: null,
    avatar_id: null,
    headline: '',
    about: '',
    email: null,
    password_hash: password === null ? '' : hashPassword(password),
    created_at: now().toISOString(),
    ...rights,
  };
  return usersOf(store).save(user.id, user);
}

/** The address that is waiting for its confirmation. */
export const pendingEmail = ({ pending_email }: User, now: Date) =>
  pending_email && pending_email.expires_at > now.toISOString() ? pending_email : null;

/** The profile that is returned to its own user. */
export function profileOf(user: User, now: Date): UserProfile {
  const { name, display_name, headline, about, avatar_id, email } = user;
  const pending = pendingEmail(user, now);
  return {
    name,
    display_name,
    headline,
    about,
    avatar_id,
    email,
    pending_email: pending && { address: pending.address, expires_at: pending.expires_at },
  };
}
