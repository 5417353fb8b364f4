/*
 * Checks accounts over plain HTTP requests, from sign-up and approval to sign-in, renewal and
 * refusals. `send` puts the status and the fields of the JSON answer into one object, so a test
 * can match both together. All tests share one app and its store in memory, so an account made by
 * one test is still there for the next.
 */
import { expect, test } from 'vitest';
import { createApp } from './app.ts';

const app = createApp({ file: ':memory:', say: () => {} });

async function send(method: string, path: string, body?: object, token?: string) {
  const answer = await app.request(`/api/v1/iam${path}`, {
    method,
    ...(body && { body: JSON.stringify(body) }),
    headers: {
      'Content-Type': 'application/json',
      ...(token && { Authorization: `Bearer ${token}` }),
    },
  });
  // A 204 has no body, and parsing an empty text would throw. The result then holds the status
  // alone.
  const text = await answer.text();
  return { status: answer.status, ...(text && JSON.parse(text)) };
}

const signIn = (login: string, password: string) =>
  send('POST', '/auth/password/sign-in', { login, password });

test('a new account signs in once an administrator has approved it', async () => {
  const anna = { username: 'anna', email: 'anna@example.com', password: 'secret123' };
  expect(await send('POST', '/auth/password/sign-up', anna)).toEqual({ status: 204 });
  expect(await send('POST', '/auth/password/sign-up', anna)).toMatchObject({ status: 409 });
  // The password is right, so the refusal is a 403 for the missing approval and not a 401.
  expect(await signIn('anna', 'secret123')).toMatchObject({ status: 403 });

  const admin = (await signIn('demo', 'demo')).data.access_token;
  const { data: users } = await send('GET', '/user/?page=0&page_size=25', undefined, admin);
  // The new account is expected at the end of the list, which works as long as all users fit on
  // this page of 25.
  const waiting = users.page_items.at(-1);
  expect(waiting).toMatchObject({ name: 'anna', is_approved: false, status: 'pending' });
  await send('POST', `/user/${waiting.id}/approve`, undefined, admin);

  // Signs in by email this time, with a capital letter that must not matter.
  const { data } = await signIn('Anna@example.com', 'secret123');
  expect(await send('GET', '/user/me', undefined, data.access_token)).toMatchObject({
    data: { name: 'anna', role: 'user' },
  });
  const headers = { Authorization: `Bearer ${data.access_token}` };
  // Administrators' paths of two areas: a valid token of an ordinary user gets 403.
  for (const path of ['iam/user/', 'ai/admin/storage', 'ai/admin/settings/keys/deepseek']) {
    expect((await app.request(`/api/v1/${path}`, { headers })).status).toBe(403);
  }
});

test('a refresh token works once', async () => {
  const { refresh_token } = (await signIn('demo', 'demo')).data;
  const renew = () => send('POST', '/auth/token/refresh', { refresh_token });
  expect(await renew()).toMatchObject({ status: 200, data: { access_token: expect.any(String) } });
  // The first renewal has replaced the token, so the same one no longer finds a session.
  expect(await renew()).toMatchObject({ status: 401 });
});

test('refuses what is not signed in or not well formed', async () => {
  expect(await send('GET', '/user/me')).toMatchObject({ status: 401 });
  expect(await send('GET', '/user/me', undefined, 'a.b.c')).toMatchObject({ status: 401 });
  expect(await signIn('demo', 'wrong')).toMatchObject({
    status: 401,
    detail: 'Invalid credentials',
  });
  // Arrays must match in length, so exactly three problems are expected, though only the text of
  // the first is checked.
  expect(await send('POST', '/auth/password/sign-up', { username: 'x' })).toMatchObject({
    status: 422,
    detail: [{ msg: expect.stringMatching(/^Value error, /) }, {}, {}],
  });
});
