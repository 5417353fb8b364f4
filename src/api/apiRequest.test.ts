/*
 * Checks how requests are built, repeated, read and turned into errors, with the global `fetch`
 * replaced so that nothing leaves the process. `answerWith` installs a stub and returns a reader
 * for the latest request, which a test calls after awaiting its own. The stubs are shared global
 * state, so they are removed after each test. The tests of `errorText` and `serverPath` at the end
 * send nothing.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { ApiError, errorText } from './ApiError.ts';
import { apiRequest } from './apiRequest.ts';
import { serverPath } from './serverPath.ts';

afterEach(() => vi.unstubAllGlobals());

/** Answers every request with `answer` and returns the requests sent. */
function answerWith(answer: () => Response) {
  // A new response for each call, because a body can be read only once and some tests send several
  // requests to one stub.
  const send = vi.fn<(address: string, init: RequestInit) => Promise<Response>>(async () =>
    answer(),
  );
  vi.stubGlobal('fetch', send);
  return () => {
    const [address = '', init = {}] = send.mock.lastCall ?? [];
    const type = new Headers(init.headers).get('Content-Type');
    return { address, body: init.body, type, keepalive: init.keepalive };
  };
}

test('sends parameters and bodies in the form the server expects', async () => {
  const sent = answerWith(() => new Response(null, { status: 204 }));
  const send = (config: object) => apiRequest({ url: '/x', method: 'POST', ...config });

  // Null is left out, while 0, false and an empty text are sent. The list becomes "a,b" through
  // `String`, and its comma is then encoded as %2C.
  expect(
    await send({ params: { page: 0, none: null, off: false, ids: ['a', 'b'], text: '' } }),
  ).toBe(undefined);
  expect(sent().address).toBe('/x?page=0&off=false&ids=a%2Cb&text=');
  await send({ params: { none: null } });
  // When no parameter is left, the address gets no question mark either.
  expect(sent()).toMatchObject({ address: '/x', body: null, type: null });
  await send({ data: {} });
  expect(sent()).toMatchObject({ body: '{}', type: 'application/json' });
  const form = new FormData();
  // The caller's type has to go: it lacks the boundary that the browser adds for this form.
  await send({ data: form, headers: { 'Content-Type': 'multipart/form-data' } });
  expect(sent()).toMatchObject({ body: form, type: null });
});

test('a short save from a page that is being closed outlives the page', async () => {
  const sent = answerWith(() => new Response(null, { status: 204 }));
  const save = (data: unknown) => apiRequest({ url: '/x', method: 'PUT', data });
  await save({ name: 'A' });
  expect(sent().keepalive).toBe(false);
  vi.stubGlobal('document', { visibilityState: 'hidden' });
  await save({ name: 'A' });
  expect(sent().keepalive).toBe(true);
  // 70,000 characters exceed the 10,000 allowed for a short save. With `keepalive`, the browser
  // would refuse a body over 64 KB.
  await save({ text: 'A'.repeat(70_000) });
  expect(sent().keepalive).toBe(false);
});

test('a read that a bad line has swallowed is sent again; a save is not', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  // Stays pending until its signal aborts, as a swallowed request does.
  const lost = (init: RequestInit) =>
    new Promise<Response>((_, fail) => {
      init.signal?.addEventListener('abort', () => fail(init.signal?.reason));
    });
  let losses = 2;
  const send = vi.fn(async (_: string, init: RequestInit) =>
    losses-- > 0 ? lost(init) : new Response('here'),
  );
  vi.stubGlobal('fetch', send);
  const reading = apiRequest({ url: '/x', method: 'GET' });
  // The first try is given up after 10 seconds and the second after 20 more, so the third is sent
  // at 30 seconds and answered.
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await reading).toBe('here');

  losses = 1;
  send.mockClear();
  // Not awaited, since it never settles: a PUT gets no time limit, and no signal was passed that
  // could abort it.
  void apiRequest({ url: '/x', method: 'PUT' });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(send).toHaveBeenCalledOnce();
});

test('parses an answer according to its type', async () => {
  const get = (responseType?: 'blob' | 'stream') =>
    apiRequest<unknown>({ url: '/x', method: 'GET', ...(responseType && { responseType }) });
  answerWith(
    () =>
      new Response('{"a":1}', { headers: { 'Content-Type': 'application/json; charset=utf-8' } }),
  );
  expect(await get()).toEqual({ a: 1 });
  expect(await get('blob')).toBeInstanceOf(Blob);
  expect(await get('stream')).toBeInstanceOf(Response);
  answerWith(() => new Response('plain', { headers: { 'Content-Type': 'text/plain' } }));
  expect(await get()).toBe('plain');
  // A network with a sign-in page answers every request with that page.
  answerWith(() => new Response('<html>', { headers: { 'Content-Type': 'text/html' } }));
  // `ConnectionLost` extends `TypeError`, so this also matches after `failConnection` has wrapped
  // the error.
  await expect(get()).rejects.toThrow(TypeError);
});

/**
 * Only the first message is used, and its prefix is removed once, so one "Value error, " remains
 * in the expected text.
 */
const validation = [{ msg: 'Value error, Value error, too long' }, { msg: 'second' }];

// These responses have an empty status text, hence the space at the end of "API Error: 409 ".
test.each([
  { body: { detail: 'No' }, message: 'API Error: 409 ', detail: 'No', code: null },
  {
    body: { message: 'Sum', detail: { message: 'Taken', code: 'taken', id: 1 } },
    message: 'Sum',
    detail: 'Taken',
    code: 'taken',
  },
  {
    body: { detail: validation },
    message: 'API Error: 409 ',
    detail: 'Value error, too long',
    code: null,
  },
  { body: { detail: [] }, message: 'API Error: 409 ', detail: null, code: null },
  { body: '<html>', message: 'API Error: 409 ', detail: null, code: null },
])('an error response with $body becomes an error with its text', async ({ body, ...expected }) => {
  // A text is sent as it is, so that "<html>" fails to parse as JSON and the error falls back to
  // its defaults.
  const text = typeof body === 'string' ? body : JSON.stringify(body);
  answerWith(() => new Response(text, { status: 409 }));
  const failure = await apiRequest({ url: '/x', method: 'GET' }).catch((error: unknown) => error);
  expect(failure).toBeInstanceOf(ApiError);
  expect(failure).toMatchObject({ status: 409, ...expected });
});

test('shows a failure with a text for the user, never the browser’s own message', () => {
  // An empty `detail` is kept, as only null gives way to the fallback; an empty message of a plain
  // `Error` does give way.
  const texts: [unknown, string][] = [
    [new ApiError('x', 400, 'Detail'), 'Detail'],
    [new ApiError('x', 400, ''), ''],
    [new ApiError('x', 400, null), 'Fallback'],
    [new Error('Enter a full server URL.'), 'Enter a full server URL.'],
    [new Error(''), 'Fallback'],
    [new TypeError('Failed to fetch'), 'Fallback'],
    [new SyntaxError('Unexpected token'), 'Fallback'],
    [new DOMException('Aborted', 'AbortError'), 'Fallback'],
    ['thrown text', 'Fallback'],
  ];
  for (const [failure, text] of texts) expect(errorText(failure, 'Fallback')).toBe(text);
});

test('a value in a path stays one segment', () => {
  expect(serverPath`/notes/${'a/../b?c#d'}/x/${7}`).toBe('/notes/a%2F..%2Fb%3Fc%23d/x/7');
  // URL parsers resolve dot segments, and encoding leaves dots as they are, so such values can
  // only be rejected.
  for (const bad of ['', '.', '..']) expect(() => serverPath`/notes/${bad}`).toThrow();
});
