import type { MiddlewareHandler } from 'hono';
import { Refusal, type Request } from './family.ts';
import type { Store } from './store.ts';

const megabyte = 1024 * 1024;
const largestBody = 2 * megabyte;
/** For files of a signed-in user. Routes with a lower limit reject larger files with their own message. */
const largestUpload = 32 * megabyte;

/** Runs each write request in its own turn of the store, and saves everything that it wrote, or nothing. */
export function wholeWrites(store: Store): MiddlewareHandler {
  return async (c, next) => {
    if (['GET', 'HEAD', 'OPTIONS'].includes(c.req.method)) return next();
    // Before its turn, so that a slow upload doesn't block other requests.
    await receiveBody(c);
    await store.inTurn(next, () => c.res.status < 400);
  };
}

async function receiveBody(c: Request): Promise<void> {
  const { url, method, headers, signal, body } = c.req.raw;
  if (!body) return;
  const isUpload = c.get('signedIn') && /^multipart\//i.test(headers.get('Content-Type') ?? '');
  const limit = isUpload ? largestUpload : largestBody;
  const tooLarge = () => new Refusal(413, `The limit is ${limit / megabyte} MB`);
  if (Number(headers.get('Content-Length')) > limit) throw tooLarge();

  const pieces: Uint8Array[] = [];
  let size = 0;
  try {
    for await (const piece of body.values({ preventCancel: true })) {
      size += piece.length;
      if (size > limit) break;
      pieces.push(piece);
    }
  } catch {
    throw new Refusal(400, 'The request was cut off.');
  }
  if (size > limit) throw tooLarge();
  c.req.raw = new globalThis.Request(url, { method, headers, signal, body: Buffer.concat(pieces) });
}
