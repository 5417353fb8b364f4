/*
 * Serves what users change about their own account, plus two public routes for photos and email
 * links. Signed-in handlers load the user through `me`, merge the changes into a full copy, and
 * answer with a view that leaves out secrets. A new email address takes two requests: the first
 * stores it as pending with the digest of a token, and opening the link moves it into `email`.
 * Sessions are separate records, so a password change has to remove those of other devices itself.
 */
import { randomUUID } from 'node:crypto';
import * as z from 'zod/mini';
import {
  type Account,
  largestProfilePhoto,
  longestProfileTexts,
  type NotificationSettings,
  profilePhotoTypes,
  type SignedInSession,
  type UserProfile,
} from '#/api/iamRecords.ts';
import { signUpSchema } from '#/shell/signIn/signInRules.ts';
import { type Family, found, Refusal, type Request, readBody, type Services } from './family.ts';
import { digestOf, hashPassword, isPassword, randomToken } from './secrets.ts';
import type { Store } from './store.ts';
import { type Session, sessionsOf, type User, usersOf } from './users.ts';

/** What a user decides about their own account: profile, photo, email, password, devices. */
export const account: Family = {
  name: 'iam',

  publicRoutes: (api, { store, now }) => {
    // A page reads photos without its token: whoever knows the id may see one.
    api.get('/user/avatars/:id', (c) => {
      const photo = found(store.file(photoFile(c.req.param('id'))), 'Photo');
      // An upload gets a new id, so the bytes behind one address stay the same and a browser may
      // keep them for a year (31,536,000 seconds are 365 days). `nosniff` holds the browser to the
      // stored type.
      return c.body(photo.bytes, 200, {
        'Content-Type': photo.type,
        'Cache-Control': 'public, max-age=31536000, immutable',
        'X-Content-Type-Options': 'nosniff',
      });
    });

    // The link may be opened on a device that is not signed in.
    api.post('/auth/email/verify', async (c) => {
      // The store holds only the token's digest, so the token from the link is digested too before
      // the two are compared.
      const digest = digestOf((await readBody(c, verifyBody)).token);
      const user = usersOf(store)
        .list()
        .find((one) => pendingEmail(one, now())?.token_digest === digest);
      // Empty for an unknown token, for an expired link and for one already used, so a single
      // refusal covers all three.
      const address = user?.pending_email?.address;
      if (!address) throw new Refusal(400, 'This confirmation link is invalid or has expired');
      // Checked again here, because another account may have taken the address in the hours since
      // the link was sent.
      refuseTaken(store, user, address);
      // Clearing `pending_email` in the same save makes the link work only once.
      usersOf(store).save(user.id, {
        ...user,
        email: { address, verified: true },
        pending_email: null,
      });
      return c.body(null, 204);
    });
  },

  routes: (api, services) => {
    const { store, now } = services;
    const me = (c: Request) => found(usersOf(store).get(c.get('signedIn').userId), 'User');
    // Writes back everything in `user`, so an old copy would undo changes saved in the meantime.
    // Handlers therefore read the user after their last `await`.
    const change = (user: User, changes: Partial<User>) =>
      usersOf(store).save(user.id, { ...user, ...changes });
    const answer = (c: Request, user: User) => c.json({ data: profileOf(user, now()) });

    api.get('/user/me', (c) => c.json({ data: accountOf(me(c)) }));
    api.get('/user/me/profile', (c) => answer(c, me(c)));
    api.patch('/user/me/profile', async (c) => {
      const changes = await readBody(c, profileBody);
      // A blank name is saved as none: '  ' is trimmed to '' and becomes null. Testing with `in`
      // keeps a name that wasn't sent out of the changes, where a null would erase it.
      if ('display_name' in changes) changes.display_name = changes.display_name?.trim() || null;
      return answer(c, change(me(c), changes));
    });

    api.put('/user/me/avatar', async (c) => {
      // A body that can't be read as a form counts as an empty one, so it gets the 415 below
      // instead of an unhandled error.
      const file = (await c.req.formData().catch(() => new FormData())).get('file');
      if (!(file instanceof File) || !profilePhotoTypes.includes(file.type)) {
        throw new Refusal(415, 'Choose a JPG, PNG or WebP image.');
      }
      if (file.size > largestProfilePhoto)
        throw new Refusal(413, 'Choose an image of at most 2 MB.');
      const bytes = new Uint8Array(await file.arrayBuffer());
      // Keeping the old id would let browsers go on showing the cached old photo.
      const id = randomUUID();
      const user = me(c);
      store.saveFile(photoFile(id), file.type, bytes);
      if (user.avatar_id) store.removeFile(photoFile(user.avatar_id));
      return answer(c, change(user, { avatar_id: id }));
    });
    api.delete('/user/me/avatar', (c) => {
      const user = me(c);
      if (user.avatar_id) store.removeFile(photoFile(user.avatar_id));
      change(user, { avatar_id: null });
      return c.body(null, 204);
    });

    // The password is checked first, so only someone who knows it learns whether an address is
    // taken. The current address stays in use until the link is opened.
    api.post('/user/me/email', async (c) => {
      const { address, current_password } = await readBody(c, emailBody);
      const user = me(c);
      requirePassword(user, current_password);
      refuseTaken(store, user, address);
      return answer(c, sendEmailLink(services, user, address, originOf(c)));
    });
    // Makes a new token and starts the 48 hours again. The earlier link stops working, because its
    // digest is overwritten.
    api.post('/user/me/email/resend', (c) => {
      const user = me(c);
      const pending = pendingEmail(user, now());
      if (!pending) throw new Refusal(409, 'This change has expired. Enter the address again.');
      sendEmailLink(services, user, pending.address, originOf(c));
      return c.body(null, 204);
    });
    api.delete('/user/me/email/pending', (c) => {
      change(me(c), { pending_email: null });
      return c.body(null, 204);
    });

    const signOutOthers = (c: Request) => {
      const { userId, sessionId } = c.get('signedIn');
      for (const { id } of sessionsOfUser(store, userId)) {
        if (id !== sessionId) sessionsOf(store).remove(id);
      }
    };
    api.post('/user/me/password', async (c) => {
      const { current_password, new_password } = await readBody(c, passwordBody);
      const user = me(c);
      requirePassword(user, current_password);
      // The new hash and the sign-outs belong together: a password saved alone would leave the
      // sessions of other devices in place.
      store.together(() => {
        change(user, { password_hash: hashPassword(new_password) });
        signOutOthers(c);
      });
      return c.body(null, 204);
    });

    api.get('/user/me/sessions', (c) => {
      const { userId, sessionId } = c.get('signedIn');
      const sessions = sessionsOfUser(store, userId).map(
        ({ id, user_agent, last_active_at }): SignedInSession => ({
          id,
          user_agent,
          current: id === sessionId,
          last_active_at,
        }),
      );
      // Puts the current device first: `true` counts as 1, so it sorts ahead of the zeros. The
      // sort is stable, so the others stay in order of last activity.
      return c.json({ data: sessions.sort((one, other) => +other.current - +one.current) });
    });
    // Searches only the user's own sessions, so the id of someone else's is refused like an
    // unknown one. The current session can be removed too.
    api.delete('/user/me/sessions/:id', (c) => {
      const { id } = found(
        sessionsOfUser(store, c.get('signedIn').userId).find(
          (session) => session.id === c.req.param('id'),
        ),
        'Device',
      );
      sessionsOf(store).remove(id);
      return c.body(null, 204);
    });
    api.post('/user/me/sessions/revoke-others', (c) => {
      signOutOthers(c);
      return c.body(null, 204);
    });

    const notifications = (c: Request) =>
      store.records<NotificationSettings>('notification-settings', c.get('signedIn').userId);
    // Until the first save there is no record, and the answer is an empty set of choices.
    api.get('/user/me/notification-settings', (c) =>
      c.json({ data: notifications(c).get('all') ?? { email_copies: {} } }),
    );
    api.put('/user/me/notification-settings', async (c) =>
      c.json({ data: notifications(c).save('all', await readBody(c, notificationsBody)) }),
    );
  },

  // Confirms the user's address, if there is one, and adds a session for each sample device. The
  // refresh tokens are thrown away once digested, so nobody can use these sessions. An entry of 76
  // hours was last active 3 days and 4 hours ago.
  sample: ({ store, now }, userId) => {
    const user = found(usersOf(store).get(userId), 'User');
    if (user.email) {
      usersOf(store).save(userId, { ...user, email: { ...user.email, verified: true } });
    }
    for (const [hoursAgo, userAgent] of sampleDevices) {
      const id = randomUUID();
      sessionsOf(store).save(id, {
        id,
        user_id: userId,
        user_agent: userAgent,
        refresh_digest: digestOf(randomToken()),
        last_active_at: new Date(now().getTime() - hoursAgo * 3_600_000).toISOString(),
      });
    }
  },
};

/** "Sends" the link that makes an address the user's own: whoever runs the server passes it on. */
export function sendEmailLink(
  { store, now, say }: Services,
  user: User,
  address: string,
  origin: string,
): User {
  // The token itself appears only in the announced link. Saving replaces any earlier pending
  // address, so one change at a time can be open.
  const token = randomToken();
  say(`To confirm ${address}, open ${origin}/verify-email?token=${token}`);
  const expiresAt = new Date(now().getTime() + linkHours * 3_600_000).toISOString();
  return usersOf(store).save(user.id, {
    ...user,
    pending_email: { address, expires_at: expiresAt, token_digest: digestOf(token) },
  });
}

export const originOf = (c: Request) => new URL(c.req.url).origin;

const linkHours = 48;

const photoFile = (id: string) => `avatars/${id}`;

/**
 * Both times are UTC texts of the same form, so comparing them as text compares the moments. A
 * link made on 9 March at 09:30 UTC ends on 11 March at 09:30, and at that exact moment it already
 * counts as expired.
 */
const pendingEmail = ({ pending_email }: User, now: Date) =>
  pending_email && pending_email.expires_at > now.toISOString() ? pending_email : null;

/** The last active first. */
const sessionsOfUser = (store: Store, userId: string): Session[] =>
  sessionsOf(store)
    .list()
    .filter((session) => session.user_id === userId)
    .sort((one, other) => other.last_active_at.localeCompare(one.last_active_at));

/**
 * Being signed in isn't enough to change the email address or the password.
 */
function requirePassword(user: User, password: string): void {
  if (!isPassword(password, user.password_hash)) {
    throw new Refusal(403, 'This is not your current password');
  }
}

/**
 * Ignores case and skips the user's own record, so they may change the capitals in their own
 * address. Addresses that are still pending elsewhere don't count: if two users wait for the same
 * one, the first to confirm gets it.
 */
function refuseTaken(store: Store, user: User, address: string): void {
  const taken = usersOf(store)
    .list()
    .some(
      ({ id, email }) => id !== user.id && email?.address.toLowerCase() === address.toLowerCase(),
    );
  if (taken) throw new Refusal(409, 'Another account uses this address');
}

/**
 * Fields are picked by name, so the password hash and anything later added to `User` stay out of
 * the answer.
 */
function accountOf({ id, name, display_name, role, avatar_id }: User): Account {
  return { id, name, display_name, role, avatar_id };
}

/**
 * An expired pending address is shown as null, and the token's digest is left out of an open one.
 */
function profileOf(user: User, now: Date): UserProfile {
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

const text = (name: keyof typeof longestProfileTexts) =>
  z.string().check(z.maxLength(longestProfileTexts[name], 'This text is too long'));
/**
 * Each field may be left out, which leaves the saved value alone. Only the display name can be
 * null.
 */
const profileBody = z.partial(
  z.object({
    display_name: z.nullable(text('display_name')),
    headline: text('headline'),
    about: text('about'),
  }),
);
const verifyBody = z.object({ token: z.string() });
const emailBody = z.object({ address: signUpSchema.shape.email, current_password: z.string() });
/**
 * Only the new password must meet the sign-up rules. The current one just has to match the saved
 * hash, so stricter rules wouldn't lock out older passwords.
 */
const passwordBody = z.object({
  current_password: z.string(),
  new_password: signUpSchema.shape.password,
});
const notificationsBody = z.object({ email_copies: z.record(z.string(), z.boolean()) });

const sampleDevices: [hoursAgo: number, userAgent: string][] = [
  [
    5,
    'Mozilla/5.0 (Linux; Android 16; Pixel 9 Build/BP2A; wv) AppleWebKit/537.36 (KHTML, like Gecko) Version/4.0 Chrome/143.0.7499.52 Mobile Safari/537.36 OstrelAndroid/1.4.0',
  ],
  [76, 'Mozilla/5.0 (Windows NT 10.0; Win64; x64; rv:147.0) Gecko/20100101 Firefox/147.0'],
];
