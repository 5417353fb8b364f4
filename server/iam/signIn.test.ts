/*
 * Checks signing up, signing in and renewing tokens through the client functions, against a new
 * server for each test. The tests cover the way from sign-up to a confirmed address, the moment at
 * which an old refresh token ends, and the refusals for bad credentials, bodies and tokens.
 */
import { beforeEach, expect, test } from 'vitest';
import { getAiApiKey } from '#/api/aiAdmin.ts';
import { readData } from '#/api/appData.ts';
import { getAccount, getProfile, listUsers, passwordSignUp, verifyEmail } from '#/api/iam.ts';
import { clearTokens, getRefreshToken, storeTokens, type TokenPair } from '#/api/tokens.ts';
import { connectToTestServer, signIn } from '../testBed.ts';
import { approveUser } from '../testSaves.ts';

let server: ReturnType<typeof connectToTestServer>;

// The client keeps its tokens outside the server, so they are cleared as well; otherwise a test
// could start with those of the one before.
beforeEach(() => {
  server = connectToTestServer();
  clearTokens();
});

const firstUsers = () => listUsers({ page: 0, page_size: 25 });

test('a new account can sign in once an administrator has approved it', async () => {
  const anna = { username: 'anna', email: 'anna@example.com', password: 'secret123' };
  await passwordSignUp(anna);
  // The name alone causes this refusal, as the address is still pending and isn't compared yet.
  await expect(passwordSignUp(anna)).rejects.toMatchObject({ status: 409, code: 'taken' });
  // The password is right, so the answer is 403 for the missing approval and not 401.
  await expect(signIn('anna', 'secret123')).rejects.toMatchObject({ status: 403 });

  await signIn();
  const waiting = (await firstUsers()).data.page_items.at(-1);
  expect(waiting).toMatchObject({ name: 'anna', is_approved: false, status: 'pending' });
  await approveUser(waiting?.id ?? '');

  // Once its link has been opened, the address belongs to the account, and can be used to sign in.
  await signIn('anna', 'secret123');
  expect((await getProfile()).data).toMatchObject({
    email: null,
    pending_email: { address: 'anna@example.com' },
  });
  // The link is printed instead of sent, so the token is read from the server's output.
  await verifyEmail({ token: /token=(\S+)/.exec(server.printed.join())?.[1] ?? '' });
  // The capital letter shows that logins are compared without regard to case.
  await signIn('Anna@example.com', 'secret123');
  expect((await getAccount()).data).toMatchObject({ name: 'anna', role: 'user' });
  for (const read of [
    firstUsers,
    () => readData('/api/v1/ai/admin/storage'),
    () => getAiApiKey('deepseek'),
  ]) {
    await expect(read()).rejects.toMatchObject({ status: 403 });
  }
});

test('a refresh token stays valid until the pair that replaces it is first used', async () => {
  await signIn();
  // Calls the server directly, so that the new pair isn't stored and the test decides which answer
  // is used.
  const renew = (refresh_token: string | null) =>
    server.app.request('/api/v1/iam/auth/token/refresh', {
      method: 'POST',
      body: JSON.stringify({ refresh_token }),
    });
  const first = getRefreshToken();
  // Stands for an answer that never arrived. The session now holds the digest of the new token
  // and, as the previous one, that of `first`.
  const lost: TokenPair = (await (await renew(first)).json()).data;
  // Using the old access token doesn't show that the answer has arrived.
  await getAccount();
  // `first` still matches the previous digest and gives the same successor as before. Once the new
  // access token is used, `signedInBy` clears that digest, so the next renewal with `first` gets
  // 401.
  storeTokens((await (await renew(first)).json()).data);
  await getAccount();
  expect((await renew(first)).status).toBe(401);
  // Another window may have stored the other answer.
  expect((await renew(lost.refresh_token)).status).toBe(200);
});

test('rejects requests that are not signed in or malformed', async () => {
  await expect(getAccount()).rejects.toMatchObject({ status: 401 });
  // All three get the same answer, so it doesn't reveal whether an account exists.
  for (const [login, password] of [
    ['demo', 'wrong'],
    ['nobody', 'demo'],
    // An account without a password.
    ['mara', ''],
  ]) {
    await expect(signIn(login, password)).rejects.toMatchObject({
      status: 401,
      detail: 'Invalid credentials',
    });
  }
  await expect(passwordSignUp({ username: 'x', email: '', password: '' })).rejects.toMatchObject({
    status: 422,
    detail: 'Username must be at least 3 characters',
    body: [{ msg: expect.stringMatching(/^Value error, /) }, {}, {}],
  });
  // Three parts separated by dots get past the first check in `readAccessToken`, so this token
  // fails at its signature.
  storeTokens({ access_token: 'a.b.c', refresh_token: 'used' });
  await expect(getAccount()).rejects.toMatchObject({ status: 401 });
});
