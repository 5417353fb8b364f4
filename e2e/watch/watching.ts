/*
 * Helpers for opening a Watch page and finding its buttons and episode checkboxes by accessible
 * name.
 */
import type { Page } from '@playwright/test';

/** Opens a page of Watch. */
export async function openWatch(page: Page, path = ''): Promise<void> {
  await page.goto(`/watch${path}`);
}

export const button = (within: Pick<Page, 'getByRole'>, name: string) =>
  within.getByRole('button', { name, exact: true });

/**
 * The space after the code keeps "S1 E1" from also matching "S1 E10".
 */
export const check = (page: Page, code: string) =>
  page.getByRole('checkbox', { name: new RegExp(`^Watched ${code} `) });
