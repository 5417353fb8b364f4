/*
 * Lets users read and edit their profile, photo and notification settings, and serves photos to
 * anyone with their id. A request is resolved to its user by `me`, changes are saved with
 * `changeUser`, and `answer` returns the updated profile. The user record holds just the id of the
 * photo; the image itself is a file whose name `photoFile` derives from that id. Replacing or
 * removing a photo therefore has to change both.
 */
import { randomUUID } from 'node:crypto';
import * as z from 'zod/mini';
import {
  type Account,
  largestProfilePhoto,
  longestProfileTexts,
  type NotificationSettings,
  profilePhotoTypes,
} from '#/api/iamRecords.ts';
import { found, Refusal, type Request, type Routes } from '../family.ts';
import { readBody, readForm, userOf } from '../requests.ts';
import { changeUser, profileOf, senderOf, type User } from './users.ts';

/** A user's profile and notification settings. */
export const accountRoutes: Routes = (api, { store, now }) => {
  const me = (c: Request) => senderOf(c, store);
  const answer = (c: Request, user: User) => c.json({ data: profileOf(user, now()) });

  api.get('/user/me', (c) => c.json({ data: accountOf(me(c)) }));
  api.get('/user/me/profile', (c) => answer(c, me(c)));
  api.patch('/user/me/profile', async (c) => {
    const changes = await readBody(c, profileBody);
    // Only if the name was sent: otherwise a change of another field would clear it. Spaces alone
    // become null.
    if ('display_name' in changes) changes.display_name = changes.display_name?.trim() || null;
    return answer(c, changeUser(store, me(c), changes));
  });

  api.put('/user/me/avatar', async (c) => {
    const file = (await readForm(c)).get('file');
    // A form field can also be missing or plain text, which has no type or size to check.
    if (!(file instanceof File) || !profilePhotoTypes.includes(file.type)) {
      throw new Refusal(415, 'Choose a JPG, PNG or WebP image.');
    }
    if (file.size > largestProfilePhoto) {
      throw new Refusal(413, 'Choose an image of at most 2 MB.');
    }
    const bytes = new Uint8Array(await file.arrayBuffer());
    // Each photo gets a new id and so a new address. Browsers may keep a photo for a year without
    // asking again, and under the old id they would go on showing the old picture.
    const id = randomUUID();
    // Read after the last `await`, so that `avatar_id` is the current one when its file is removed
    // below.
    const user = me(c);
    store.saveFile(photoFile(id), file.type, bytes);
    if (user.avatar_id) store.removeFile(photoFile(user.avatar_id));
    return answer(c, changeUser(store, user, { avatar_id: id }));
  });
  api.delete('/user/me/avatar', (c) => {
    const user = me(c);
    // Without a photo there is no file to remove, and the answer is still 204.
    if (user.avatar_id) store.removeFile(photoFile(user.avatar_id));
    changeUser(store, user, { avatar_id: null });
    return c.body(null, 204);
  });

  // One record per user, replaced as a whole by each save. Before the first save, reading gives
  // empty `email_copies`.
  const notifications = (c: Request) =>
    store.records<NotificationSettings>('notification-settings', userOf(c));
  api.get('/user/me/notification-settings', (c) =>
    c.json({ data: notifications(c).get('all') ?? { email_copies: {} } }),
  );
  api.put('/user/me/notification-settings', async (c) =>
    c.json({ data: notifications(c).save('all', await readBody(c, notificationsBody)) }),
  );
};

export const photoRoutes: Routes = (api, { store }) => {
  // Pages request photos without a token, so anyone who knows the id can see one.
  api.get('/user/avatars/:id', (c) => {
    // An id without a file, such as that of a removed photo, gets a 404.
    const photo = found(store.file(photoFile(c.req.param('id'))), 'Photo');
    return c.body(photo.bytes, 200, {
      'Content-Type': photo.type,
      'Cache-Control': 'public, max-age=31536000, immutable',
      'X-Content-Type-Options': 'nosniff',
    });
  });
};

const photoFile = (id: string) => `avatars/${id}`;

function accountOf({ id, name, display_name, role, avatar_id }: User): Account {
  return { id, name, display_name, role, avatar_id };
}

const text = (name: keyof typeof longestProfileTexts) =>
  z.string().check(z.maxLength(longestProfileTexts[name], 'This text is too long'));
/**
 * Any field may be left out of a change, but only the display name can be null.
 */
const profileBody = z.partial(
  z.object({
    display_name: z.nullable(text('display_name')),
    headline: text('headline'),
    about: text('about'),
  }),
);
const notificationsBody = z.object({ email_copies: z.record(z.string(), z.boolean()) });
