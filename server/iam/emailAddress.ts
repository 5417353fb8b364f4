/*
 * Changes a user's e-mail address in two steps. A request stores the address as pending together
 * with the digest of a new token, and opening the link with that token moves it to `email`. Until
 * then the old address stays in use. The first step needs a signed-in user, the second only the
 * token.
 */
import * as z from 'zod/mini';
import { signUpSchema } from '#/shell/signIn/signInRules.ts';
import { Refusal, type Request, type Routes, type Services } from '../family.ts';
import { readBody } from '../requests.ts';
import type { Store } from '../store.ts';
import { digestOf, randomToken } from './secrets.ts';
import {
  changeUser,
  pendingEmail,
  profileOf,
  requirePassword,
  senderOf,
  type User,
  userByLogin,
  usersOf,
} from './users.ts';

/** A user's e-mail address, which is only used once the link sent to it has been opened. */
export const emailRoutes: Routes = (api, services) => {
  const { store, now } = services;
  api.post('/user/me/email', async (c) => {
    const { address, current_password } = await readBody(c, emailBody);
    const user = senderOf(c, store);
    requirePassword(user, current_password);
    // Comes after the password check, so that a sender without the password doesn't learn which
    // addresses are in use.
    refuseTaken(store, user, address);
    return c.json({ data: profileOf(sendConfirmation(services, c, user, address), now()) });
  });
  api.post('/user/me/email/resend', (c) => {
    const user = senderOf(c, store);
    // Null both when nothing is pending and when the time has run out. Otherwise a new token
    // replaces the stored digest, so the earlier link stops working and the 48 hours start again.
    const pending = pendingEmail(user, now());
    if (!pending) throw new Refusal(409, 'This change has expired. Enter the address again.');
    sendConfirmation(services, c, user, pending.address);
    return c.body(null, 204);
  });
  api.delete('/user/me/email/pending', (c) => {
    // Also disables the link, as its digest is removed with the address.
    changeUser(store, senderOf(c, store), { pending_email: null });
    return c.body(null, 204);
  });
};

export const emailLinkRoutes: Routes = (api, { store, now }) => {
  // The link may be opened on a device that isn't signed in.
  api.post('/auth/email/verify', async (c) => {
    const digest = digestOf((await readBody(c, verifyBody)).token);
    const user = usersOf(store)
      .list()
      .find((one) => pendingEmail(one, now())?.token_digest === digest);
    const address = user?.pending_email?.address;
    if (!address) throw new Refusal(400, 'This confirmation link is invalid or has expired');
    // Checked again because another account may have confirmed the same address since the link was
    // created.
    refuseTaken(store, user, address);
    // Clearing the pending address makes the link work only once.
    changeUser(store, user, { email: { address, verified: true }, pending_email: null });
    return c.body(null, 204);
  });
};

/** Creates the link that confirms an address. It isn't sent, but printed for whoever runs the server. */
export function sendConfirmation(
  { store, now, say }: Services,
  c: Request,
  user: User,
  address: string,
): User {
  // The token itself appears only in the printed link; the user's record gets its digest.
  const token = randomToken();
  say(`To confirm ${address}, open ${new URL(c.req.url).origin}/verify-email?token=${token}`);
  // An ISO text in UTC, which `pendingEmail` can compare with the current time as plain text.
  const expiresAt = new Date(now().getTime() + linkHours * 3_600_000).toISOString();
  return changeUser(store, user, {
    pending_email: { address, expires_at: expiresAt, token_digest: digestOf(token) },
  });
}

const linkHours = 48;

/**
 * Addresses still pending on other accounts don't count, since `userByLogin` compares only names
 * and confirmed addresses. Users may enter their own current address again.
 */
function refuseTaken(store: Store, user: User, address: string): void {
  const owner = userByLogin(store, address);
  if (owner && owner.id !== user.id) {
    throw new Refusal(409, 'Another account uses this address');
  }
}

const verifyBody = z.object({ token: z.string() });
const emailBody = z.object({ address: signUpSchema.shape.email, current_password: z.string() });
