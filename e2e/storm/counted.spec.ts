/*
 * Presses add buttons over and over while the network misbehaves, then compares how many entries
 * the server gained with how many presses should count. Each place prepares its data, finds its
 * button and counts on the server; the loop below runs every chosen place through each seeded
 * course. The storm starts only after the page is ready and is ended before the final count, and
 * leftover failures are retried in between. The log of steps becomes the message of a failed
 * comparison.
 */
import type { Page } from '@playwright/test';
import { sampleMedicineId } from '#server/health/medicines/sample.ts';
import { requestElsewhere } from '../requests.ts';
import { expect, test } from '../test.ts';
import { blow, chances, courses, pause, quick } from './weather.ts';

/**
 * Buttons that add one each time they are pressed, and have no text: each press counts once. Where a failure is
 * said, the person presses again for it, once the page has come to rest.
 */
interface Counted {
  /**
   * May also create or change data on the server, so it has to run before count and before the
   * page is opened.
   */
  path: (page: Page) => Promise<string>;
  button: (page: Page) => ReturnType<Page['getByRole']>;
  /** How many the server has. */
  count: (page: Page) => Promise<number>;
}
const read = <Data>(page: Page, path: `/${string}`) => requestElsewhere<Data>(page, `GET ${path}`);
const main = (page: Page) => page.getByRole('main');
interface Day { events: { type: string }[]; as_needed: { medicine: { name: string } }[]; moments: unknown[] }
interface Workout { uuid: string; exercises: { sets: unknown[] }[] }
/**
 * Set by the path of "set" and read by its count, which would ask for a workout without an id if
 * it ran first.
 */
let workout = '';

const places: Record<string, Counted> = {
  water: {
    path: async () => '/water',
    button: (page) => page.getByRole('button', { name: 'Add Glass, 250 ml' }),
    count: async (page) =>
      (await read<Day>(page, '/health/days/2026-03-09?tz=Europe/Berlin')).events.filter(({ type }) => type === 'water').length,
  },
  set: {
    path: async (page) => {
      const [routine] = await read<{ uuid: string }[]>(page, '/fitness/routines');
      const made = await requestElsewhere<Workout>(page, 'POST /fitness/workouts/from-routine', { routine_id: routine?.uuid });
      workout = made.uuid;
      return `/exercise/workouts/${workout}`;
    },
    // The first button belongs to the same exercise that count looks at, the one at index 0.
    button: (page) => main(page).getByRole('button', { name: 'Add set' }).first(),
    count: async (page) => (await read<Workout>(page, `/fitness/workouts/${workout}`)).exercises[0]?.sets.length ?? 0,
  },
  dose: {
    path: async (page) => {
      const path = `/health/medicines/${sampleMedicineId(401)}` as const;
      const stored = await read<object>(page, path);
      // Sends the stored medicine back whole, with only its kind and times replaced, so that it is
      // listed among those taken as needed, where count looks.
      await requestElsewhere(page, `PUT ${path}`, { ...stored, kind: 'as_needed', times: [] });
      return `/medicine/${sampleMedicineId(401)}`;
    },
    button: (page) => main(page).getByRole('button', { name: 'Add Magnesium' }),
    count: async (page) =>
      (await read<Day>(page, '/health/medicines/days/2026-03-09?tz=Europe/Berlin')).as_needed.filter(({ medicine }) => medicine.name === 'Magnesium').length,
  },
};

/**
 * PLACES=water,dose runs these two places; left unset, all run. A name that is not in the table is
 * passed over.
 */
const chosen = process.env.PLACES?.split(',') ?? Object.keys(places);
for (const name of Object.keys(places).filter((one) => chosen.includes(one)))
  for (const seed of courses)
    test(`${name}, course ${seed}: each press counts once`, async ({ signedIn: page }) => {
      test.setTimeout(180_000);
      const { path, button, count } = places[name] as Counted;
      const { next, among } = chances(seed);
      const log: string[] = [];
      const here = await path(page);
      const before = await count(page);
      await page.goto(here);
      const add = button(page);
      await add.waitFor();
      const calm = await blow(page, seed, log);
      let wanted = before;
      // Tells whether the click came through instead of throwing, so that a press which never
      // reached the button is not counted.
      const press = () => add.click(quick).then(() => true, () => false);
      // The pause before gives a late request time to begin, and the one after lets the page show
      // its outcome. Together they take at least 2.7 seconds.
      const rest = () => pause(1200).then(() => page.waitForLoadState('networkidle')).then(() => pause(1500));
      /** Says that something was not saved, and how it is tried again. */
      const again = async () => {
        // A Retry button is preferred to pressing the add button again. Neither raises the wanted
        // number, since the first press was counted already. False means that nothing is left to
        // retry, which ends the loops that call this.
        const retry = page.getByRole('button', { name: /^(Retry|Try again)/ }).first();
        if (await retry.isVisible()) {
          log.push('presses Retry');
          await retry.click(quick).catch(() => {});
        } else if (await main(page).getByRole('alert').first().isVisible()) {
          log.push(`presses again: ${await main(page).getByRole('alert').first().textContent()}`);
          await press();
        } else return false;
        await rest();
        return true;
      };
      for (let turn = 0; turn < 4; turn += 1) {
        for (let series = among(1, 1, 2, 3); series > 0; series -= 1) {
          // A press on a failure that is said is for that one.
          const isFor = await main(page).getByRole('alert').first().isVisible();
          // With three presses that all come through, the second while an alert is on view, wanted
          // grows by two.
          if ((await press()) && !isFor) wanted += 1;
          log.push(`pressed, wants ${wanted - before}`);
          await pause(next() * 700);
        }
        const way = among('wait', 'wait', 'away', 'reload');
        log.push(`then: ${way}`);
        if (way === 'reload') await page.reload();
        if (way === 'away') {
          await page.getByRole('link', { name: 'Home', exact: true }).first().click(quick).catch(() => {});
          await pause(next() * 700);
          await page.goto(here);
        }
        await add.waitFor({ timeout: 8000 }).catch(() => page.goto(here));
        await rest();
        // Six rounds at most, so a failure that keeps coming back cannot hold the test here for
        // ever.
        for (let round = 0; round < 6 && (await again()); round += 1);
      }
      // From here on nothing disturbs the requests, so what is still said to have failed gets its
      // last tries in calm.
      calm();
      for (let round = 0; round < 6 && (await again()); round += 1);
      await rest();
      // Compares gains, not totals: with 3 entries before and 5 wanted, the server must have
      // gained exactly 2. A lost press gives less, a doubled one more.
      expect((await count(page)) - before, log.join('\n')).toBe(wanted - before);
    });
