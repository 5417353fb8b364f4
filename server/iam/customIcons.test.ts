/*
 * Drives the client functions for custom icons against a test server. The first test follows one
 * picture from upload to deletion, the second sends uploads that must fail. Both sign in first,
 * because the list belongs to a user, and both use the same `svg` file.
 */
import { expect, test } from 'vitest';
import { getCustomIconUrl, listCustomIcons } from '#/api/iam.ts';
import { connectToTestServer, signIn } from '../testBed.ts';
import { deleteCustomIcon, uploadCustomIcon } from '../testSaves.ts';

const svg = new File(['<svg xmlns="http://www.w3.org/2000/svg"/>'], 'leaf.svg', {
  type: 'image/svg+xml',
});

test('a picture is kept for its user, served without a sign-in, and gone once deleted', async () => {
  const { app } = connectToTestServer();
  await signIn();

  // The spaces around the name show that the server trims it. `tintable` stays true because the
  // file is an SVG.
  const { data: icon } = await uploadCustomIcon({ file: svg, name: ' Leaf ', tintable: true });
  expect(icon).toMatchObject({ name: 'Leaf', tintable: true });
  expect((await listCustomIcons()).data).toEqual([icon]);

  const picture = await app.request(getCustomIconUrl(icon.storage_key));
  expect(await picture.text()).toBe(await svg.text());
  // Scripts in an uploaded SVG must not run when its address is opened.
  expect(picture.headers.get('Content-Security-Policy')).toContain('sandbox');

  await deleteCustomIcon(icon.id);
  expect((await listCustomIcons()).data).toEqual([]);
  expect((await app.request(getCustomIconUrl(icon.storage_key))).status).toBe(404);
});

test('anything but a small picture with a name is rejected with a reason', async () => {
  connectToTestServer();
  await signIn();
  const page = new File(['<script>'], 'page.html', { type: 'text/html' });
  // One byte over the limit and of an accepted type, so only the size check can reject it.
  const large = new File([new Uint8Array(1_000_001)], 'large.png', { type: 'image/png' });
  for (const upload of [
    { file: page, name: 'Page' },
    { file: large, name: 'Large' },
    { file: svg, name: ' ' },
  ]) {
    await expect(uploadCustomIcon(upload)).rejects.toMatchObject({ detail: expect.any(String) });
  }
  // A rejected upload must leave no record behind.
  expect((await listCustomIcons()).data).toEqual([]);
});
