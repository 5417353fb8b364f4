/*
 * Checks what users can do with their own account: change the email or password, and edit the
 * photo and profile. The tests call the app's client functions against a new server each time,
 * signed in as the sample's user. Links that would be sent by email are read from what the server
 * prints, and `server.pass` moves its clock forward.
 */
import { beforeEach, expect, test } from 'vitest';
import {
  changeEmail,
  changePassword,
  deleteAvatar,
  getAvatarUrl,
  getProfile,
  listSignInSessions,
  resendEmailVerification,
  uploadAvatar,
  verifyEmail,
} from '#/api/iam.ts';
import { connectToTestServer, signIn } from '../testBed.ts';
import { updateProfile } from '../testSaves.ts';

let server: ReturnType<typeof connectToTestServer>;

/**
 * Reads the newest printed text only, so a token that is needed later must be kept before another
 * link is sent.
 */
const linkToken = () => /token=(\S+)/.exec(server.printed.at(-1) ?? '')?.[1] ?? '';
const profile = async () => (await getProfile()).data;

beforeEach(async () => {
  server = connectToTestServer();
  await signIn();
});

test('an address is used once its link is opened, which works once and for two days', async () => {
  const change = { address: 'new@example.com', current_password: 'demo' };
  await expect(changeEmail({ ...change, current_password: 'x' })).rejects.toMatchObject({
    status: 403,
  });
  // The old address stays in use while the new one is pending. The link ends two days after the
  // test's present, 9 March at 09:30 UTC.
  expect((await changeEmail(change)).data).toMatchObject({
    email: { address: 'demo@example.com' },
    pending_email: {
      address: 'new@example.com',
      expires_at: expect.stringContaining('2026-03-11T09:30:00'),
    },
  });
  // Sending the link again makes a new token, and the one before must stop working.
  const replaced = linkToken();
  await resendEmailVerification();
  await expect(verifyEmail({ token: replaced })).rejects.toMatchObject({ status: 400 });
  await verifyEmail({ token: linkToken() });
  expect(await profile()).toMatchObject({
    email: { address: 'new@example.com', verified: true },
    pending_email: null,
  });
  // The newest link is the one just opened, so this is its second use.
  await expect(verifyEmail({ token: linkToken() })).rejects.toMatchObject({ status: 400 });

  await changeEmail({ ...change, address: 'late@example.com' });
  // Exactly the two days for which a link is valid: at the limit itself it has already expired.
  server.pass(48 * 3600);
  await expect(verifyEmail({ token: linkToken() })).rejects.toMatchObject({ status: 400 });
  expect((await profile()).pending_email).toBeNull();
  // The expired change is no longer pending, so there is nothing to send again.
  await expect(resendEmailVerification()).rejects.toMatchObject({ status: 409 });
});

test('a new password signs out every other device', async () => {
  // The first session is the test's own; the other two must be gone after the change of password.
  expect((await listSignInSessions()).data.map(({ current }) => current)).toEqual([
    true,
    false,
    false,
  ]);
  await expect(
    changePassword({ current_password: 'demo', new_password: 'SHORT' }),
  ).rejects.toMatchObject({ status: 422, detail: 'Password must be at least 8 characters' });
  await changePassword({ current_password: 'demo', new_password: 'longer-than-8' });
  expect((await listSignInSessions()).data).toMatchObject([{ current: true }]);
  // Without arguments `signIn` uses the old password.
  await expect(signIn()).rejects.toMatchObject({ status: 401 });
  await signIn('demo', 'longer-than-8');
});

test('a photo is shown without a sign-in until it is removed', async () => {
  const photo = new File(['picture'], 'avatar.webp', { type: 'image/webp' });
  const { avatar_id } = (await uploadAvatar(photo)).data;
  // Requests the photo from the app directly, with no token in the headers.
  const read = () => server.app.request(getAvatarUrl(avatar_id ?? ''));
  expect(await (await read()).text()).toBe('picture');
  await deleteAvatar();
  expect((await read()).status).toBe(404);
  expect((await profile()).avatar_id).toBeNull();

  // An image, but not of an accepted type.
  const drawing = new File(['<svg/>'], 'a.svg', { type: 'image/svg+xml' });
  await expect(uploadAvatar(drawing)).rejects.toMatchObject({ status: 415 });
});

test('without a display name, the account name is shown', async () => {
  // A name of spaces only counts as none, so it is stored as null.
  expect((await updateProfile({ display_name: ' ', about: 'Hi' })).data).toMatchObject({
    display_name: null,
    about: 'Hi',
  });
});
