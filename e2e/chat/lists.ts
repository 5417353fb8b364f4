/*
 * Looks up the ids of chats and projects by their exact names, and plays a finger on a phone
 * screen through the browser's debugging protocol, where the caller decides when to move and lift
 * it.
 */
import type { Locator, Page } from '@playwright/test';
import type { ChatProject } from '#/apps/chat/projects/records.ts';
import type { ChatSession } from '#/apps/chat/records.ts';
import { requestElsewhere } from '../requests.ts';

export async function chatId(page: Page, title: string): Promise<string> {
  const chats = await requestElsewhere<ChatSession[]>(page, '/ai/chat/sessions');
  return chats.find((chat) => chat.title === title)?.id ?? '';
}

export async function projectId(page: Page, name: string): Promise<string> {
  const projects = await requestElsewhere<ChatProject[]>(page, '/ai/chat/projects');
  return projects.find((project) => project.name === name)?.id ?? '';
}

/** A real touch on an element, which the browser may treat as scrolling. */
export async function fingerOn(element: Locator) {
  // Waits until the element has stopped moving.
  await element.tap({ trial: true });
  const { x, y, width, height } = (await element.boundingBox()) ?? {
    x: 0,
    y: 0,
    width: 0,
    height: 0,
  };
  // Starts 40 px inside the right edge: with x 10 and width 300 that is 270, which leaves room to
  // the left.
  const start = { x: x + width - 40, y: y + height / 2 };
  const touch = await element.page().context().newCDPSession(element.page());
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: (typeof start)[]) =>
    touch.send('Input.dispatchTouchEvent', { type, touchPoints });
  await send('touchStart', [start]);
  return {
    moveLeft: async (distance: number) => {
      // Moves in steps, as a finger does: a distance of 120 passes 30 and 60 first.
      for (const share of [0.25, 0.5, 1]) {
        await send('touchMove', [{ ...start, x: start.x - distance * share }]);
      }
    },
    lift: () => send('touchEnd', []),
  };
}
