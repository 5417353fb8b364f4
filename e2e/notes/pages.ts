/*
 * Finds the parts of the notes editor by role and label, and holds the steps that the notes specs
 * share. A spec opens a page of the sample through openNote, which takes its ids from the list
 * that the app itself fetches, and gets back helpers bound to that page's stored draft. Typing
 * then starts from goToEnd, which leans on moveCursor.
 */
import type { Page } from '@playwright/test';
import type { NotebookEntry, NoteDraft } from '../../src/apps/notes/records.ts';
import { requestElsewhere } from '../requests.ts';
import { expect } from '../test.ts';

export const bodyOf = (page: Page) => page.getByRole('textbox', { name: 'Note body' });
export const titleOf = (page: Page) => page.getByLabel('Note title');
export const treeOf = (page: Page) => page.getByRole('region', { name: 'Page tree' });
export const press = (page: Page, name: string) =>
  page.getByRole('main').getByRole('button', { name, exact: true }).click();

/** Opens a page of the sample, with another body if one is given. */
export async function openNote(page: Page, name: string, body?: string) {
  // Waiting starts before the visit, as an answer that came sooner would be missed.
  const listed = page.waitForResponse('**/kb/spaces/*/notebook?*');
  await page.goto('/notes');
  const { data }: { data: NotebookEntry[] } = await (await listed).json();
  // A name that isn't in the list gives an empty id, not an error.
  const idOf = (wanted: string) => data.find((entry) => entry.name === wanted)?.id ?? '';
  const draft = `/kb/documents/${idOf(name)}/draft` as const;
  const saved = () => requestElsewhere<NoteDraft>(page, draft);
  const writeElsewhere = async (text: string) => {
    // The version is read right before each write, so that the write matches what is stored; the
    // title stays as it is.
    const { title, version } = await saved();
    await requestElsewhere(page, `PUT ${draft}`, { title, body: text, expected_version: version });
  };
  if (body !== undefined) await writeElsewhere(body);
  await page.goto(`/notes/documents/${idOf(name)}`);
  await expect(bodyOf(page)).toHaveAttribute('contenteditable', 'true');
  // Returns an unfinished poll: the caller adds the matcher, and each try reads the draft again.
  const expectSaved = () => expect.poll(async () => (await saved()).body);
  return { idOf, writeElsewhere, expectSaved };
}

/** Puts the cursor at the end of the page's text. */
export async function goToEnd(page: Page) {
  await titleOf(page).press('Enter');
  await expect(bodyOf(page)).toBeFocused();
  await moveCursor(page, 'Control+End');
}

/** The editor is notified a moment later of where the browser has put the cursor. */
export async function moveCursor(page: Page, key: string) {
  await page.keyboard.press(key);
  await page.evaluate(() => document.dispatchEvent(new Event('selectionchange')));
}
