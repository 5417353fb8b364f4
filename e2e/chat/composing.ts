import type { Page } from '@playwright/test';
import { expect } from '../test.ts';

export const messageBox = (page: Page) => page.getByLabel('Message Ostrel');

export const button = (within: Pick<Page, 'getByRole'>, name: string) =>
  within.getByRole('button', { name, exact: true });

/** Opens the new-chat page, and waits until its options have loaded. */
export async function openNewChat(page: Page): Promise<void> {
  await page.goto('/chat');
  await expect(button(page, 'Model: Ostrel Fast')).toBeVisible();
}

/** Presses "Send", and waits until the message has left the box. */
export async function send(page: Page, text: string): Promise<void> {
  await messageBox(page).fill(text);
  await button(page, 'Send').click();
  await expect(messageBox(page)).toHaveValue('');
}

/** Starts a chat whose reply runs until the clocks are moved by two minutes. */
export async function startLongReply(page: Page): Promise<void> {
  await openNewChat(page);
  const begun = page.waitForResponse(
    (answer) => answer.request().method() === 'POST' && answer.url().endsWith('/messages'),
  );
  await send(page, 'Take your time');
  await begun;
  await chatIsShown(page);
}

/** Waits until the page shows the chat that was just created. */
export async function chatIsShown(page: Page): Promise<void> {
  await expect(page).toHaveURL(/\/chat\/.+/);
  await expect(page).not.toHaveTitle(/New chat/);
}
