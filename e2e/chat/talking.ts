/*
 * Shared ways to find and drive the chat in a test: locators for the log, the message box and the
 * replies, and steps that send a message or open a chat by title. Opening a chat goes through
 * chatNamed, which asks the server for the id that the address needs.
 */
import type { Page } from '@playwright/test';
import type { ChatSession } from '#/apps/chat/records.ts';
import { requestElsewhere } from '../requests.ts';

export const logOf = (page: Page) => page.getByRole('log', { name: 'Conversation' });
/**
 * The box can have either role, and the locator finds it under both.
 */
export const boxOf = (page: Page) =>
  page
    .getByRole('textbox', { name: 'Message Ostrel' })
    .or(page.getByRole('combobox', { name: 'Message Ostrel' }));
export const repliesOf = (page: Page) => page.getByRole('article', { name: "Ostrel's reply" });

export async function say(page: Page, text: string): Promise<void> {
  await boxOf(page).fill(text);
  await page.getByRole('button', { name: 'Send', exact: true }).click();
}

export async function chatNamed(page: Page, title: string): Promise<ChatSession> {
  const chats = await requestElsewhere<ChatSession[]>(page, '/ai/chat/sessions');
  const chat = chats.find((one) => one.title === title);
  // Fails at once with the title, instead of letting a test time out on a wrong page. If several
  // chats share a title, the first in the server's list is taken.
  if (!chat) throw new Error(`No chat is called "${title}".`);
  return chat;
}

export async function openChat(page: Page, title: string): Promise<string> {
  const { id } = await chatNamed(page, title);
  await page.goto(`/chat/${id}`);
  return id;
}

/** From the next page load on, each reply's connection breaks or goes silent after its first chunk. */
export function cutReplies(page: Page, how: 'breaks' | 'dies') {
  // The script runs in the page before its own code, so the app gets the replaced fetch. It can't
  // see variables of the test, which is why how is handed over as end.
  return page.addInitScript((end) => {
    const real = window.fetch;
    window.fetch = async (...request) => {
      const answer = await real(...request);
      // Only event streams are cut; other answers pass through unchanged.
      if (!answer.headers.get('Content-Type')?.includes('event-stream')) return answer;
      const first = await answer.body?.getReader().read();
      const cut = new ReadableStream({
        start(stream) {
          stream.enqueue(first?.value);
          // Closed, the stream ends after one chunk. Left open, it never brings more, and the
          // reader keeps waiting.
          if (end === 'breaks') stream.close();
        },
      });
      return new Response(cut);
    };
  }, how);
}
