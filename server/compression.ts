import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import type { MiddlewareHandler } from 'hono';
import { accepts } from 'hono/accepts';

/** Below this size, compression doesn't make an answer arrive sooner. */
const smallest = 2048;

/** Compresses large JSON answers. Event streams are left alone: they must arrive chunk by chunk. */
export const compressedJson: MiddlewareHandler = async (c, next) => {
  await next();
  const isJson = c.res.headers.get('Content-Type')?.startsWith('application/json');
  const encoding = accepts(c, { header: 'Accept-Encoding', supports: ['gzip'], default: 'none' });
  if (!isJson || encoding !== 'gzip') return;
  const { status, headers } = c.res;
  const plain = await c.res.arrayBuffer();
  const isLarge = plain.byteLength >= smallest;
  c.res = new Response(isLarge ? await promisify(gzip)(plain, { level: 4 }) : plain, {
    status,
    headers,
  });
  c.res.headers.delete('Content-Length');
  c.res.headers.append('Vary', 'Accept-Encoding');
  if (isLarge) c.res.headers.set('Content-Encoding', 'gzip');
};
