/*
 * Drives the form of each kind of record through seeded disturbances and compares what the server
 * holds afterwards. One table entry per form says how to find the record, open, fill and save it,
 * and what a second client writes to it; the loop at the end makes a test of every chosen entry
 * and course. Each round asks the server first and only then decides whether to press Retry, open
 * the form, type or save. The remembered ids are shared by the tests of one process, so each test
 * empties them before it looks up its record.
 */
import type { Page } from '@playwright/test';
import { sampleMedicineId } from '#server/health/medicines/sample.ts';
import { requestElsewhere } from '../requests.ts';
import { expect, test } from '../test.ts';
import { blow, chances, courses, pause } from './weather.ts';

/**
 * Stored records are changed in their forms, three times each, while another device changes another field. In
 * the end the server must have the last text and the other device's last value.
 */
const quick = { timeout: 5000 };
/**
 * The cast lets a path that is put together at run time pass as a request name.
 */
const read = <Data>(page: Page, path: string) => requestElsewhere<Data>(page, `GET ${path}` as never);
const write = (page: Page, request: string, data: object) => requestElsewhere(page, request as never, data);
const main = (page: Page) => page.getByRole('main');
const dialog = (page: Page) => page.getByRole('dialog');
/**
 * The button's name may match in part, and the first match is taken. The item must match in full,
 * so that 'Edit' doesn't also hit a longer entry.
 */
const menu = async (page: Page, button: RegExp | string, item: string) => {
  await page.getByRole('button', { name: button }).first().click(quick);
  await page.getByRole('menuitem', { name: item, exact: true }).click(quick);
};
type Row = Record<string, any>;

interface Changed {
  path: string;
  /** The record as the server has it now. */
  find: (page: Page) => Promise<Row>;
  /** Opens its form. */
  reveal: (page: Page) => Promise<unknown>;
  field: (page: Page) => ReturnType<Page['getByRole']>;
  save: (page: Page) => Promise<unknown>;
  text: (record: Row) => string;
  /** What another device does. */
  elsewhere: (page: Page, record: Row, turn: number) => Promise<unknown>;
  other: (record: Row) => unknown;
  others: readonly unknown[];
}
/**
 * Takes the name first and the page later, since the table below is built before any test has a
 * page.
 */
const button = (name: string) => (page: Page) => dialog(page).getByRole('button', { name, exact: true }).click(quick);
const labelled = (name: string) => (page: Page) => dialog(page).getByLabel(name, { exact: true });
const ids: Record<string, string> = {};
/** Remembers which record it is, since its name changes. */
const one = (name: string, rows: Row[], isIt: (row: Row) => boolean) => {
  const idOf = (row: Row) => String(row.uuid ?? row.id ?? row.ledger_id);
  // As soon as an id is remembered, isIt is no longer asked. Thus 'Bananas' is still found after
  // its name has become 'Cork' and the seed. A first lookup without a match throws in idOf.
  ids[name] ??= idOf(rows.find(isIt) as Row);
  return rows.find((row) => idOf(row) === ids[name]) as Row;
};

const places: Record<string, Changed> = {
  transaction: {
    path: '/wallet',
    find: async (page) => one('transaction', await read(page, '/wallet/transactions'), ({ kind }) => kind === 'expense'),
    // The button carries the description, which the test itself changes, so its present value is
    // read from the server each time.
    reveal: async (page) => {
      const { description } = await places.transaction!.find(page);
      await menu(page, `Actions for ${description}`, 'Edit transaction');
    },
    field: labelled('Description'),
    save: button('Save transaction'),
    text: ({ description }) => description,
    // Sends back what was just read, apart from the amount: turn 3 writes '3.50', which `other`
    // reads as the number 3.5.
    elsewhere: (page, { ledger_id, amount: _, ...row }, turn) =>
      write(page, `PUT /wallet/transactions/${ledger_id}`, { account_id: row.account_id, kind: row.kind, description: row.description, timestamp: row.timestamp, category_id: row.category_id ?? undefined, amount: `${turn}.50` }),
    other: ({ amount }) => Number(amount.amount),
    others: [1.5, 2.5, 3.5],
  },
  ingredient: {
    path: '/grocery/catalog',
    find: async (page) => one('ingredient', await read(page, '/grocery/ingredient'), ({ name }) => name === 'Bananas'),
    reveal: async (page) => menu(page, `More for ${(await places.ingredient!.find(page)).name}`, 'Edit'),
    field: labelled('Name'),
    save: button('Save ingredient'),
    text: ({ name }) => name,
    elsewhere: (page, { id, name, category, default_unit, notes }, turn) =>
      write(page, `PATCH /grocery/ingredient/${id}`, { name, category, default_unit, notes, default_shelf_life_days: turn }),
    other: ({ default_shelf_life_days }) => default_shelf_life_days,
    others: [1, 2, 3],
  },
  measurement: {
    path: '/health/body',
    // Any row will do, so the first one in the answer is remembered. The form is opened by the
    // first Edit button, which must therefore belong to the same measurement.
    find: async (page) => one('measurement', (await read<Row>(page, '/fitness/measurements')).page_items, () => true),
    reveal: (page) => main(page).getByRole('button', { name: 'Edit', exact: true }).first().click(quick),
    field: labelled('Notes'),
    save: button('Save measurement'),
    text: ({ notes }) => notes,
    elsewhere: (page, { uuid, ...row }, turn) => write(page, `PATCH /fitness/measurements/${uuid}`, { ...row, waist_cm: 80 + turn }),
    other: ({ waist_cm }) => waist_cm,
    others: [81, 82, 83],
  },
  routine: {
    path: '/exercise/routines',
    find: async (page) => one('routine', await read(page, '/fitness/routines'), ({ name }) => name === 'Upper body'),
    reveal: async (page) => {
      const { name } = await places.routine!.find(page);
      await main(page).getByRole('region', { name, exact: true }).getByText('Edit').click(quick);
    },
    field: (page) => main(page).getByLabel('Name', { exact: true }),
    save: (page) => main(page).getByRole('button', { name: 'Save routine' }).click(quick),
    text: ({ name }) => name,
    elsewhere: (page, { uuid, ...row }, turn) =>
      write(page, `PUT /fitness/routines/${uuid}`, { ...row, exercises: row.exercises.map((one: Row) => ({ ...one, rest_seconds: 30 + turn })) }),
    // Turn 3 gives every exercise 33 seconds, so three exercises read '33,33,33'. The final check
    // splits at the commas and compares each part.
    other: ({ exercises }) => exercises.map(({ rest_seconds }: Row) => rest_seconds).join(),
    others: [31, 32, 33],
  },
  preference: {
    path: '/profile/shopping',
    find: async (page) => one('preference', await read(page, '/wallet/shopping/preferences'), ({ label }) => label === 'Shoes'),
    // Only the value and the words are changed, so the label can serve to find the button every
    // time.
    reveal: (page) => page.getByRole('button', { name: /^Shoes/ }).click(quick),
    field: labelled('Value'),
    save: button('Save'),
    text: ({ value }) => value,
    elsewhere: (page, { uuid, created_at: _, ...row }, turn) => write(page, `PUT /wallet/shopping/preferences/${uuid}`, { ...row, words: `Wide ${turn}` }),
    other: ({ words }) => words,
    others: ['Wide 1', 'Wide 2', 'Wide 3'],
  },
  rule: {
    path: '/time/rules',
    find: async (page) => one('rule', await read(page, '/time/rules'), ({ app_id }) => app_id === 'org.quay.Keyring'),
    reveal: async (page) => page.getByRole('button', { name: `Edit: App ${(await places.rule!.find(page)).app_id}` }).click(quick),
    field: labelled('App id'),
    save: button('Save'),
    text: ({ app_id }) => app_id,
    elsewhere: (page, row, turn) => write(page, `PATCH /time/rules/${row.id}`, { ...row, title_contains: `Tax ${turn}` }),
    other: ({ title_contains }) => title_contains,
    others: ['Tax 1', 'Tax 2', 'Tax 3'],
  },
  medicine: {
    path: `/medicine/${sampleMedicineId(401)}`,
    // The id is fixed, so nothing has to be remembered when the strength changes.
    find: (page) => read(page, `/health/medicines/${sampleMedicineId(401)}`),
    reveal: (page) => main(page).getByRole('button', { name: 'Change', exact: true }).first().click(quick),
    field: labelled('Strength'),
    save: button('Save'),
    text: ({ strength }) => strength,
    elsewhere: (page, row, turn) => write(page, `PUT /health/medicines/${row.uuid}`, { ...row, low_days: 3 + turn }),
    other: ({ low_days }) => low_days,
    others: [4, 5, 6],
  },
};

/**
 * PLACES narrows the run to names from the table, parted by commas. An unknown name selects
 * nothing, and the order stays that of the table.
 */
const chosen = process.env.PLACES?.split(',') ?? Object.keys(places);
for (const name of Object.keys(places).filter((one) => chosen.includes(one)))
  for (const seed of courses)
    test(`${name}, course ${seed}: both devices' changes are there`, async ({ signedIn: page }) => {
      test.setTimeout(240_000);
      for (const id of Object.keys(ids)) delete ids[id];
      const place = places[name] as Changed;
      const { next, among } = chances(seed);
      const log: string[] = [];
      const field = place.field(page);
      const retry = page.getByRole('button', { name: /^(Retry|Try again)/ }).first();
      // waitForLoadState resolves at once if the document has already been idle, so the first
      // pause gives a request time to start, and the second gives the page time to show the
      // answer.
      const rest = () => pause(900).then(() => page.waitForLoadState('networkidle')).then(() => pause(900));
      await page.goto(place.path);
      await main(page).waitFor();
      const first = place.text(await place.find(page));
      const calm = await blow(page, seed, log);
      let last = '';
      for (const [index, word] of ['Cork', 'Felt', 'Slate'].entries()) {
        last = `${word} ${seed}`;
        log.push(`— ${last}`);
        // The other device writes before the user types, on top of a fresh read, so it sends back
        // the text that the server has at that moment. Index 0 is turn 1, and the last turn is 3.
        await place.elsewhere(page, await place.find(page), index + 1);
        // If the text has not arrived after twelve rounds, the test goes on and the final
        // comparison decides.
        for (let round = 0; round < 12; round += 1) {
          // A visible Retry counts as something still unsaved, even if the server already has this
          // text.
          if (place.text(await place.find(page)) === last && !(await retry.isVisible())) break;
          if (await retry.isVisible()) {
            log.push('presses Retry');
            await retry.click(quick).catch(() => {});
            await rest();
            continue;
          }
          if (!(await field.isVisible())) {
            if (!page.url().endsWith(place.path)) await page.goto(place.path);
            await place.reveal(page).catch((failure) => log.push(`could not open: ${String(failure).slice(0, 90)}`));
            await field.waitFor({ timeout: 4000 }).catch(() => {});
          }
          // If the form did not open, the page is loaded anew, which uses up a round.
          if (!(await field.isVisible())) {
            await page.reload();
            await rest();
            continue;
          }
          // A form that kept the text is only saved again. An input that can't be read counts as
          // empty, and is filled.
          if ((await field.inputValue(quick).catch(() => '')) !== last) {
            log.push('types');
            await field.fill(last, quick).catch(() => log.push('could not type'));
          }
          // A save that fails doesn't end the test: the next round sees from the server what is
          // still to do.
          await place.save(page).catch(() => log.push('could not save'));
          const way = among('wait', 'wait', 'away', 'reload', 'escape');
          log.push(`then: ${way}`);
          await pause(next() * 900);
          if (way === 'reload') await page.reload();
          if (way === 'escape') await page.keyboard.press('Escape');
          if (way === 'away') await page.getByRole('link', { name: 'Home', exact: true }).first().click(quick).catch(() => {});
          await rest();
        }
      }
      calm();
      for (let round = 0; round < 5 && (await retry.isVisible()); round += 1) {
        await retry.click(quick).catch(() => {});
        await rest();
      }
      await rest();
      const stored = await place.find(page);
      const other = String(place.other(stored)).split(',').every((value) => value === String(place.others[2]));
      // The third value guards against a run that proves nothing: the text must differ from the
      // one before the first edit. The log and the record go into the message, since the values
      // alone don't tell what happened on the way.
      expect([place.text(stored), other, place.text(stored) === first], `${log.join('\n')}\n${JSON.stringify(stored)}`).toEqual([last, true, false]);
    });
