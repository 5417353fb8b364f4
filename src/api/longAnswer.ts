import { replaceEqualDeep } from '@tanstack/react-query';
import { type ApiRequestConfig, apiRequest } from './apiRequest.ts';
import { forgetOnUserChange, rememberUser } from './tokens.ts';

/**
 * Like `requestData`, for a poll whose answer may be megabytes long and is mostly the same as the
 * last. Comparing the bytes costs a fraction of parsing them, and gives the same records again.
 * Of an answer that differs, `keepUnchanged` takes over what is as it was.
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
    const body = await apiRequest({ ...request, responseType: 'blob' });
    const bytes = await bytesOf(body);
    if (last && isSameUser() && areEqual(last.bytes, bytes)) return last.data;
    const data = await dataOf<T>(body, bytes);
    if (!isSameUser()) throw new DOMException('The user has changed.', 'AbortError');
    last = { bytes, data: keepUnchanged(last?.data, data) };
    return last.data;
  };
}

/** Like `requestData`, for an answer that may be too long to parse and draw within one frame. */
export async function requestLongData<T>(request: ApiRequestConfig): Promise<T> {
  const body = await apiRequest({ ...request, responseType: 'blob' });
  return dataOf(body, await bytesOf(body));
}

const bytesOf = async (body: Blob) => new Uint8Array(await body.arrayBuffer());

async function dataOf<T>(body: Blob, bytes: Uint8Array): Promise<T> {
  const decoder = new TextDecoder();
  let text = '';
  // Not `body.text()`: decoding a megabyte in one go takes longer than parsing it.
  for (let at = 0; at < bytes.length; at += longForOneFrame) {
    text += decoder.decode(bytes.subarray(at, at + longForOneFrame), { stream: true });
    if (bytes.length > longForOneFrame) await nextFrame();
  }
  const answer = body.type.includes('json') && JSON.parse(text);
  if (body.size > longForOneFrame) await nextFrame();
  if (answer?.data === undefined) throw new TypeError('The answer holds no data.');
  return answer.data;
}

/** From so many bytes on, decoding, parsing and drawing each get a frame of their own. */
const longForOneFrame = 500_000;

/** Just after the next frame is drawn. A hidden page draws none, and goes on without. */
const nextFrame = () =>
  new Promise((resolve) => {
    globalThis.requestAnimationFrame?.(() => setTimeout(resolve));
    setTimeout(resolve, 100);
  });

function areEqual(one: Uint8Array, other: Uint8Array): boolean {
  if (one.length !== other.length) return false;
  // Four bytes at a time, and then the rest.
  const count = one.length >> 2;
  const words = new Int32Array(one.buffer, 0, count);
  const otherWords = new Int32Array(other.buffer, 0, count);
  for (let at = 0; at < count; at += 1) if (words[at] !== otherWords[at]) return false;
  return one.subarray(count * 4).every((byte, at) => byte === other[count * 4 + at]);
}
