/*
 * Sends made-up touches to the main area and checks by their cancellation that the gesture works
 * on the list but not on an open page.
 */
import { expect, test } from '../standIns.ts';
import { bodyOf } from './pages.ts';

test('pulling down reloads the home page, but never an open page @phone', async ({
  page,
  openShell,
}) => {
  /** Whether the shell treats the touch as a pull. */
  const pull = () =>
    page.getByRole('main').evaluate((target) => {
      const touch = (type: string, clientY: number) => {
        const touches = [new Touch({ identifier: 1, target, clientX: 100, clientY })];
        return target.dispatchEvent(
          new TouchEvent(type, { touches, bubbles: true, cancelable: true }),
        );
      };
      // dispatchEvent returns false when a listener cancelled the event, so one cancelled touch of
      // the three, here 20 pixels downwards, counts as a pull.
      return [touch('touchstart', 100), touch('touchmove', 120), touch('touchend', 120)].includes(
        false,
      );
    });
  await openShell('phone', '/notes');
  const card = page.getByRole('link', { name: /^The move/ });
  await expect(card).toBeVisible();
  await expect.poll(pull).toBe(true);
  await card.tap();
  await expect(bodyOf(page)).toBeVisible();
  expect(await pull()).toBe(false);
});
