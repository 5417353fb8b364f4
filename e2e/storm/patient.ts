import type { Page } from '@playwright/test';
import { expect, test } from '../test.ts';
import { blow, chances, courses, pause } from './weather.ts';
/** As adding.ts, for a machine that is very busy. */
const quick = { timeout: 12_000 };

export interface Place {
  path: string;
  /** Opens the dialog that has the field, if it is in one. */
  reveal?: (page: Page) => Promise<void>;
  /** The field that holds the text, and what else the form needs. */
  field: (page: Page) => ReturnType<Page['getByRole']>;
  fill: (page: Page, text: string) => Promise<void>;
  send: (page: Page) => Promise<void>;
  listed: (page: Page, text: string) => ReturnType<Page['getByRole']>;
}

/**
 * A patient person with a bad line adds one thing after another, each with a text of its own. They wait,
 * leave the page and come back, reload, or press again when the form still holds their text and the list
 * does not. In the end each text must be there exactly once.
 */
export function playAdding(places: Record<string, Place>) {
  const all = Object.keys(places);
  const chosen = process.env.PLACES?.split(',').filter((name) => all.includes(name)) ?? all;

  for (const name of chosen) {
    for (const seed of courses) {
      test(`${name}, course ${seed}: everything added is there once`, async ({
        signedIn: page,
      }) => {
        test.setTimeout(400_000);
        const place = places[name] as Place;
        const { next, among } = chances(seed);
        const log: string[] = [];
        const texts = [1, 2, 3].map((number) => `Quill ${seed}${'abc'[number - 1]}`);
        const has = (text: string) => place.listed(page, text).first().isVisible();
        const holds = async (text: string) =>
          (await place.field(page).isVisible()) &&
          (await place
            .field(page)
            .inputValue(quick)
            .catch(() => '')) === text;
        const retry = page
          .getByRole('region', { name: 'Not saved' })
          .getByRole('button', { name: 'Retry' });

        const open = async () => {
          await page.goto(place.path);
          if (place.reveal) { await page.getByRole("main").waitFor(); return pause(3000); }
          await place
            .field(page)
            .waitFor({ timeout: 8000 })
            .catch(() => {});
        };
        const stray = async () => {
          const way = among('wait', 'wait', 'away', 'away', 'reload', 'escape');
          log.push(`then: ${way}`);
          if (way === 'reload') await page.reload();
          if (way === 'escape') await page.keyboard.press('Escape');
          if (way === 'away') {
            const home = page.getByRole('link', { name: 'Home', exact: true }).first();
            await home.click(quick).catch(() => {});
            await pause(next() * 600);
            if (next() < 0.5) await page.goBack().catch(() => {});
            else await open().catch(() => {});
          }
        };
        /** What a person does who sees neither their text in the list nor a reason why. */
        const persist = async (text: string) => {
          let nothing = 0;
          for (let round = 0; round < 25 && nothing < 5; round += 1) {
            await pause(1500 + next() * 1500);
            // Behind an empty dialog the list can't be seen.
            if (place.reveal && !(await holds(text))) await page.keyboard.press('Escape');
            if (await has(text)) return;
            if (await retry.first().isVisible()) {
              log.push('presses Retry');
              await retry
                .first()
                .click(quick)
                .catch(() => {});
            } else if (await holds(text)) {
              log.push('presses again');
              await place.send(page).catch(() => {});
            } else if (await place.field(page).isVisible()) nothing += 1;
            else if (place.reveal && page.url().endsWith(place.path)) await place.reveal(page);
            else await open();
          }
          log.push('sees nothing of it');
        };

        await open();
        const calm = await blow(page, seed, log);
        for (const text of texts) {
          log.push(`— ${text}`);
          if (!(await place.field(page).isVisible())) await open();
          if (!(await place.field(page).isVisible())) await place.reveal?.(page);
          if (await holds('').then((isEmpty) => !isEmpty)) log.push('the form is not empty');
          await place.fill(page, text).catch(() => log.push('could not type'));
          await place.send(page).catch(() => log.push('could not press'));
          await stray();
          await persist(text);
        }
        calm();
        for (let round = 0; round < 5 && (await retry.first().isVisible()); round += 1) {
          await retry
            .first()
            .click(quick)
            .catch(() => {});
          await pause(800);
        }
        await pause(1000);
        await page.reload();
        await open();
        await page.waitForLoadState('networkidle'); await pause(6000);
        await pause(1000);
        if (place.reveal) await page.keyboard.press('Escape');
        await pause(500);
        const counts = await Promise.all(texts.map((text) => place.listed(page, text).count()));
        expect(counts, log.join('\n')).toEqual([1, 1, 1]);
      });
    }
  }
}
