/*
 * Stores pictures that users upload and serves them again. An icon has two parts, a record in its
 * user's own collection and a file under the record's `storage_key`, and uploading and deleting
 * handle both. The list and the changes need a signed-in user, while the picture itself is found
 * by its key alone.
 */
import { randomUUID } from 'node:crypto';
import type { CustomIcon } from '#/api/iamRecords.ts';
import { found, Refusal, type Routes } from '../family.ts';
import { readForm, userOf } from '../requests.ts';
import type { Store } from '../store.ts';

/** Pictures that users upload and select as icons. */
export const customIconRoutes: Routes = (api, { store }) => {
  api.get('/me/custom-icons', (c) => c.json({ data: iconsOf(store, userOf(c)).list() }));

  api.post('/me/custom-icons', async (c) => {
    const form = await readForm(c);
    const file = form.get('file');
    const name = String(form.get('name') ?? '').trim();
    if (!name || name.length > 60)
      throw new Refusal(422, 'Give the icon a name of up to 60 letters');
    if (!(file instanceof File) || !pictureTypes.includes(file.type)) {
      throw new Refusal(415, 'Choose a PNG, WebP, JPEG or SVG picture');
    }
    if (file.size > largestPicture) throw new Refusal(413, 'Choose a picture of at most 1 MB');

    // The id names the record, and the separate `storage_key` appears in the picture's address.
    // Only an SVG can be tintable: a PNG sent with `tintable=true` is stored with false.
    const icon: CustomIcon = {
      id: randomUUID(),
      name,
      storage_key: randomUUID(),
      tintable: form.get('tintable') === 'true' && file.type === 'image/svg+xml',
    };
    const bytes = new Uint8Array(await file.arrayBuffer());
    // The file is saved before the record, so if saving it throws, no icon is listed without a
    // picture.
    store.saveFile(fileId(icon.storage_key), file.type, bytes);
    iconsOf(store, userOf(c)).save(icon.id, icon);
    return c.json({ data: icon }, 201);
  });

  api.delete('/me/custom-icons/:id', (c) => {
    // The id is looked up among the sender's own icons only, so the id of another user's icon
    // counts as not found.
    const icons = iconsOf(store, userOf(c));
    const icon = found(icons.get(c.req.param('id')), 'Icon');
    icons.remove(icon.id);
    store.removeFile(fileId(icon.storage_key));
    return c.body(null, 204);
  });
};

// Pages request pictures without a token, so anyone who knows the key can see one.
export const iconPictureRoutes: Routes = (api, { store }) => {
  api.get('/custom-icons/:key', (c) => {
    const picture = found(store.file(fileId(c.req.param('key'))), 'Picture');
    // Browsers may keep a picture for a year, because each upload gets a new key and the bytes
    // under a key aren't replaced.
    return c.body(picture.bytes, 200, {
      'Content-Type': picture.type,
      'Cache-Control': 'public, max-age=31536000, immutable',
      // An SVG that is opened by its address is a page of this server, so its scripts must not run.
      'Content-Security-Policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
      'X-Content-Type-Options': 'nosniff',
    });
  });
};

const pictureTypes = ['image/png', 'image/webp', 'image/jpeg', 'image/svg+xml'];
/**
 * The limit itself is allowed: 1,000,000 bytes pass, 1,000,001 don't.
 */
const largestPicture = 1_000_000;

const iconsOf = (store: Store, userId: string) => store.records<CustomIcon>('custom-icons', userId);

const fileId = (storageKey: string) => `custom-icons/${storageKey}`;
