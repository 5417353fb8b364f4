/*
 * Finds elements of the Journal for the specs; buttons, links and rows are looked up in the main
 * region, so equally named ones outside it don't match.
 */
import type { Page } from '@playwright/test';

const main = (page: Page) => page.getByRole('main');

export const button = (page: Page, name: string) =>
  main(page).getByRole('button', { name, exact: true });
export const link = (page: Page, name: string) =>
  main(page).getByRole('link', { name, exact: true });
export const row = (page: Page, hasText: string) =>
  main(page).getByRole('article').filter({ hasText });
export const composer = (page: Page) => page.getByRole('textbox', { name: "What's on your mind?" });
