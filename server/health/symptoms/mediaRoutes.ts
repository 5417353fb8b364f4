/*
 * Serves the drawings and photos attached to an episode over HTTP. A request first has its event
 * resolved to an episode, and the handler then hands that uuid to the media functions, which do
 * the storing and reading. An uploaded photo also passes through a decoder that checks it and
 * makes a smaller preview before anything is saved.
 */
import { mostPhotoBytes } from '#/apps/health/symptoms/drawing/records.ts';
import { found, type Request } from '../../family.ts';
import { readBody, readUpload } from '../../requests.ts';
import type { HealthRoutes } from '../area.ts';
import { findEvent } from '../events.ts';
import { refuse, todayOf } from '../refusals.ts';
import * as bodies from './bodies.ts';
import {
  addPhoto,
  mediaOf,
  type PhotoFiles,
  photoFile,
  photoSizes,
  removePhoto,
  saveDrawing,
} from './media.ts';

export const mediaRoutes: HealthRoutes = (api, healthOf) => {
  // An event of another type counts as not found, so media can't be attached to it through these
  // routes.
  const asked = (c: Request) => {
    const health = healthOf(c);
    const event = findEvent(health, c.req.param('event') ?? '');
    return {
      health,
      episode: found(event?.type === 'episode' ? event.uuid : undefined, 'Episode'),
    };
  };

  api.get('/events/:event/media', (c) => {
    const { health, episode } = asked(c);
    return c.json({ data: mediaOf(health, episode) });
  });

  api.put('/events/:event/drawing', async (c) => {
    const { health, episode } = asked(c);
    const drawing = { date: todayOf(health), ...(await readBody(c, bodies.drawing)) };
    saveDrawing(health, episode, drawing);
    return c.json({ data: drawing });
  });

  api.post('/events/:event/photos', async (c) => {
    const { health, episode } = asked(c);
    const file = await readUpload(c);
    // The size is checked before the bytes are copied and decoded, so an oversized file costs no
    // decoding.
    if (file.size > mostPhotoBytes) refuse('photo_too_large');
    const files = await withPreview(new Uint8Array(await file.arrayBuffer()));
    return c.json({ data: addPhoto(health, episode, files ?? refuse('invalid_photo')) }, 201);
  });

  for (const size of photoSizes) {
    api.get(`/events/:event/photos/:photo/${size}`, (c) => {
      const { health, episode } = asked(c);
      const { type, bytes } = photoFile(health, episode, c.req.param('photo'), size);
      return c.body(bytes, 200, { 'Content-Type': type, 'X-Content-Type-Options': 'nosniff' });
    });
  }

  api.delete('/events/:event/photos/:photo', (c) => {
    const { health, episode } = asked(c);
    removePhoto(health, episode, c.req.param('photo'));
    return c.body(null, 204);
  });
};

/** Formats that every browser supports, by the decoder's name for them. */
const photoTypes: Record<string, string> = {
  jpeg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  gif: 'image/gif',
  heif: 'image/avif',
};

/** Null for anything but a photo. This is decided by the content, not by the type given in the upload. */
async function withPreview(bytes: Uint8Array): Promise<PhotoFiles | null> {
  // Loaded on demand, and outside the try, so a failure to load the library isn't reported as an
  // invalid photo.
  const { default: sharp } = await import('sharp');
  try {
    const picture = sharp(bytes);
    const type = photoTypes[(await picture.metadata()).format];
    if (!type) return null;
    // Without an angle, rotate applies the camera's orientation, which the preview would otherwise
    // lose with its metadata. The shorter side becomes 320: 4000 by 3000 gives about 427 by 320,
    // while a smaller picture keeps its size.
    const small = picture.rotate().resize(320, 320, { fit: 'outside', withoutEnlargement: true });
    return {
      original: { type, bytes },
      preview: { type: 'image/webp', bytes: await small.webp().toBuffer() },
    };
  } catch {
    return null;
  }
}
