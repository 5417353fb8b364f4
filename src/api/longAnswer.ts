import { replaceEqualDeep } from '@tanstack/react-query';
import { nextFrame } from '#/platform/nextFrame.ts';
import { type ApiRequestConfig, apiRequest } from './apiRequest.ts';
import { forgetOnUserChange, rememberUser } from './tokens.ts';

/**
 * Like `requestData`, for polling an answer that may be megabytes long and rarely changes. Comparing
 * the bytes takes a fraction of the time of parsing them, and an unchanged answer gives the same
 * objects. If it did change, `keepUnchanged` reuses the objects of the unchanged parts.
 */
export function longAnswerReader<T>(
  keepUnchanged: (before: T | undefined, after: T) => T = replaceEqualDeep,
): (request: ApiRequestConfig) => Promise<T> {
  let last: { bytes: Uint8Array; data: T } | undefined;
  forgetOnUserChange(() => {
    last = undefined;
  });
  return async (request) => {
    const isSameUser = rememberUser();
    const bytes = await requestBytes(request);
    if (last && isSameUser() && areEqual(last.bytes, bytes)) return last.data;
    const data = await dataOf<T>(bytes, request.signal);
    if (!isSameUser()) throw new DOMException('The user has changed.', 'AbortError');
    last = { bytes, data: keepUnchanged(last?.data, data) };
    return last.data;
  };
}

/** Like `requestData`, for an answer that may be too long to parse and render within one frame. */
export async function requestLongData<T>(request: ApiRequestConfig): Promise<T> {
  return dataOf(await requestBytes(request), request.signal);
}

async function requestBytes(request: ApiRequestConfig): Promise<Uint8Array> {
  // A blob is collected outside the main thread, which is several times faster.
  const body = await apiRequest({ ...request, responseType: 'blob' });
  if (!body.type.includes('json')) throw noData();
  return new Uint8Array(await body.arrayBuffer());
}

const noData = () => new TypeError('The answer holds no data.');

/** In bytes: how much is decoded, or decoded and parsed, within one frame. */
const longForOneFrame = 400_000;

async function dataOf<T>(bytes: Uint8Array, signal: AbortSignal | undefined): Promise<T> {
  const pause = async () => {
    if (bytes.length > longForOneFrame) await nextFrame();
    signal?.throwIfAborted();
  };
  const decoder = new TextDecoder();
  const earlier: unknown[][] = [];
  let [text, from] = ['', 0];

  // A list is parsed some records at a time.
  if (decoder.decode(bytes.subarray(0, listStart.length)) === listStart) {
    [text, from] = [listStart, listStart.length];
    for (let to = nextCut(bytes, from); to; to = nextCut(bytes, from)) {
      await pause();
      earlier.push(JSON.parse(`[${decoder.decode(bytes.subarray(from, to))}]`));
      from = to + 1;
    }
  }
  for (; from < bytes.length; from += longForOneFrame) {
    await pause();
    text += decoder.decode(bytes.subarray(from, from + longForOneFrame), { stream: true });
  }
  await pause();
  const data = JSON.parse(text)?.data;
  if (data === undefined) throw noData();
  await pause();
  return earlier.length ? ([...earlier, data].flat() as T) : data;
}

const listStart = '{"data":[';

/** The next comma between two records of the list that is at least one frame's work after `from`. */
function nextCut(bytes: Uint8Array, from: number): number | undefined {
  if (bytes.length - from <= longForOneFrame) return;
  let depth = 0;
  for (let at = from; at < bytes.length && depth >= 0; at += 1) {
    switch (bytes[at]) {
      case 0x22: // A text, up to the quotation mark that has no backslash.
        for (at += 1; at < bytes.length && bytes[at] !== 0x22; at += 1) {
          if (bytes[at] === 0x5c) at += 1;
        }
        break;
      case 0x5b: // [
      case 0x7b: // {
        depth += 1;
        break;
      case 0x5d: // ]
      case 0x7d: // }
        depth -= 1;
        break;
      case 0x2c: // ,
        if (depth === 0 && at - from >= longForOneFrame) return at;
    }
  }
  return undefined;
}

function areEqual(one: Uint8Array, other: Uint8Array): boolean {
  if (one.length !== other.length) return false;
  // Four bytes at a time, and then the rest.
  const count = one.length >> 2;
  const words = new Int32Array(one.buffer, 0, count);
  const otherWords = new Int32Array(other.buffer, 0, count);
  for (let at = 0; at < count; at += 1) if (words[at] !== otherWords[at]) return false;
  return one.subarray(count * 4).every((byte, at) => byte === other[count * 4 + at]);
}
