import type { MiddlewareHandler } from 'hono';
import { Refusal, type Request } from './family.ts';
import type { Store } from './store.ts';

const megabyte = 1024 * 1024;
const largestBody = 2 * megabyte;
/** For a signed-in user's files. A route that takes less refuses in its own words. */
const largestUpload = 32 * megabyte;

/** Gives each request that writes its turn at the store, and keeps all that it wrote or nothing. */
export function wholeWrites(store: Store): MiddlewareHandler {
  return async (c, next) => {
    if (['GET', 'HEAD', 'OPTIONS'].includes(c.req.method)) return next();
    // Before its turn, so that a slow sender keeps nobody waiting.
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
