/*
 * Measures the health charts over two years of records: switching Trends to a year, sweeping over
 * three months, and dragging across the heart history. Two samples run first: one writes nights,
 * days, drinks and symptom episodes, the other levels, readings and doses. Both draw from seeded
 * random numbers, so that runs can be compared. `sweep` moves the pointer for both charts, using a
 * box that is read once, after the layout has settled.
 */
import { randomUUID } from 'node:crypto';
import type { Page } from '@playwright/test';
import type { Coffee, WaterDrink } from '#/apps/health/records.ts';
import { defaultSymptomSettings, detailsAt } from '#/apps/health/symptoms/records.ts';
import type { Sample } from '#server/family.ts';
import { addEvent } from '#server/health/events.ts';
import { addReading } from '#server/health/feelings/moments.ts';
import { storedLevels } from '#server/health/feelings/stored.ts';
import { saveIntake } from '#server/health/intakes.ts';
import { removeMedicine } from '#server/health/medicines/medicines.ts';
import { addAsNeededMedicine, storedMedicines } from '#server/health/medicines/stored.ts';
import { later } from '#server/health/sampleCalendar.ts';
import { addEpisode } from '#server/health/symptoms/episodes.ts';
import { saveSymptom } from '#server/health/symptoms/symptoms.ts';
import { madeUpDay, madeUpNight } from '#server/health/watch/madeUpReadings.ts';
import { storeReadings } from '#server/health/watch/uploads.ts';
import { sampleDays, seededRandom } from '#server/sampling.ts';
import { framesWhile, measuredFrames } from './measure.ts';
import { signIn, test } from './test.ts';

/** The two years before the sample's ten weeks, and six symptoms beside its two. */
const writeYears: Sample = (services, userId) => {
  const { store, zone } = services;
  const health = { store, userId, zone, now: services.now().toISOString(), areas: [] };
  const { at, day } = sampleDays(services);
  const { between } = seededRandom('readings');
  // Days 70 to 731 ago. The more recent ones are left to the sample's own records.
  const earlier = Array.from({ length: 662 }, (_, index) => 70 + index);
  // Named after the morning on which it ends: night(70) lasts from 23:15, 71 days ago, to 07:00,
  // 70 days ago.
  const night = (ago: number) => ({ started_at: at(ago + 1, '23:15'), ended_at: at(ago, '07:00') });
  // Each day gets the same interval that is stored as its night, so that the day's readings and
  // the sleep agree. A day lasts until the next midnight, which is `ago - 1`.
  storeReadings(health, {
    sleep: earlier.map((ago) => madeUpNight(night(ago))),
    days: earlier.map((ago) =>
      madeUpDay({
        date: day(ago),
        start: at(ago, '00:00'),
        until: at(ago - 1, '00:00'),
        sleep: [night(ago)],
        run: null,
      }),
    ),
  });
  for (const ago of earlier) {
    const started_at = at(ago, '09:00');
    addEvent<WaterDrink>(health, {
      type: 'water',
      started_at,
      details: { amount_ml: between(900, 2600) },
    });
    addEvent<Coffee>(health, { type: 'coffee', started_at, details: { drink: 'Coffee' } });
  }
  for (const [order, name] of [
    'Nausea',
    'Dizziness',
    'Back pain',
    'Heartburn',
    'Cough',
    'Cramp',
  ].entries()) {
    const { uuid } = saveSymptom(health, {
      ...defaultSymptomSettings,
      name,
      order: 3 + order,
      archived: false,
    });
    // One episode in each stretch of seven days, so two never fall on the same day: week 0 lies 2
    // to 8 days ago, week 99 lies 695 to 701 days ago.
    for (let week = 0; week < 100; week += 1) {
      const started_at = at(2 + week * 7 + between(0, 6), '10:00');
      const ended_at = later(started_at, between(60, 600));
      addEpisode(health, { symptom_uuid: uuid, started_at, ended_at, details: detailsAt(null) });
    }
  }
};

/** Four levels and ten medicines in all, with readings and doses on every day of the two years. */
const writeLevelsAndDoses: Sample = (services, userId) => {
  const { store, zone } = services;
  const health = { store, userId, zone, now: services.now().toISOString(), areas: [] };
  const { at, day } = sampleDays(services);
  const { between, chance } = seededRandom('levels and doses');
  // From yesterday, 1, back to 731 days ago. Today gets no records.
  const daysAgo = Array.from({ length: 731 }, (_, index) => index + 1);

  // The first stored level serves as the pattern for the new ones. Without any, the loop below
  // adds nothing.
  const [level] = storedLevels(health).list();
  // Fills up to four: with two stored, it adds orders 2 and 3, named "Level 3" and "Level 4".
  for (let order = storedLevels(health).list().length; level && order < 4; order += 1) {
    const uuid = randomUUID();
    storedLevels(health).save(uuid, { ...level, uuid, order, name: `Level ${order + 1}` });
  }
  // Reads the list again, so that the levels just added get readings too: 4 × 731 = 2,924.
  for (const { uuid } of storedLevels(health).list()) {
    for (const ago of daysAgo) {
      addReading(health, { level_uuid: uuid, value: between(20, 90) }, at(ago, '12:00'));
    }
  }

  for (const medicine of storedMedicines(health).list()) {
    // As-needed medicines stay.
    if (medicine.kind === 'scheduled') removeMedicine(health, medicine);
  }
  for (let number = 1; number <= 10; number += 1) {
    const { uuid } = addAsNeededMedicine(health, {
      name: `Medicine ${number}`,
      strength: '20 mg',
      form: 'capsule',
      kind: 'scheduled',
      starts_on: day(731),
      times: [{ time: '08:00', amount: 1, until: null, critical_at: null }],
    });
    // Draws anew for each day and medicine, so about 658 of 731 doses are taken, with different
    // gaps for each medicine.
    for (const ago of daysAgo.filter(() => chance(0.9))) {
      const taken = { status: 'taken', taken_at: at(ago, '08:00'), amount: 1 } as const;
      saveIntake(health, { dose: { medicine_uuid: uuid, day: day(ago), time: '08:00', ...taken } });
    }
  }
};

/** Moves the pointer from the right end of a chart to its left, one of 90 days per frame, with pauses. */
async function sweep(page: Page, box: { x: number; y: number; width: number } | null) {
  // Aims at the middle of each column, from 89.5 down to 0.5. In a chart 900 px wide that is 895
  // px, 885 px and so on, to 5 px.
  for (let column = 89.5; box && column > 0; column -= 1) {
    await page.mouse.move(box.x + (column * box.width) / 90, box.y + 20);
    // Six columns, from 75.5 to 0.5 in steps of 15, get the long pause. It exceeds the 50 ms of
    // idle time after which `framesOf` begins a new frame.
    await page.waitForTimeout(column % 15 < 1 ? 300 : 20);
  }
}

test('Trends and heart rate with two years of records', async ({ page, server, fill }) => {
  test.setTimeout(120_000);
  fill(writeYears);
  fill(writeLevelsAndDoses);
  await signIn(page, server);
  await page.goto('/health/trends');
  const chart = page.locator('[aria-label="Nausea over the selected range"]');
  await chart.waitFor();
  await page.waitForTimeout(6000);

  // By its text: a search by role among thousands of shapes would count as the page's work.
  const year = await page.getByText('Year', { exact: true }).elementHandle();
  const opening = await framesWhile(page, async () => {
    // The wait for the response is set up before the click, as a quick answer could otherwise be
    // missed.
    await Promise.all([page.waitForResponse('**/health/trends?*'), year?.click()]);
    await page.waitForTimeout(1500);
  });
  await page.getByText('↑ ↓ against the year before').waitFor();

  await page.getByText('3 months', { exact: true }).click();
  await page.getByText('↑ ↓ against the 3 months before').waitFor();
  await page.locator('[aria-label="as needed over the selected range"]').waitFor();
  // Read only after the texts and the last chart have appeared, because `sweep` relies on fixed
  // coordinates.
  const chartBox = await chart.boundingBox();
  const sweeping = await framesWhile(page, () => sweep(page, chartBox));

  await page.goto('/health/heart');
  await page.getByLabel('Heart history period').selectOption('90');
  const columns = page.getByRole('group', { name: 'Heart rate by day' });
  // Puts the pointer on the 90th column, at the right end, where `sweep` begins. The button
  // pressed below then turns the sweep into a drag.
  await columns.getByRole('button').nth(89).hover();
  await page.waitForTimeout(6000);
  const columnsBox = await columns.boundingBox();
  await page.mouse.down();
  const dragging = await framesWhile(page, () => sweep(page, columnsBox));

  measuredFrames('opening the year', opening);
  // A stricter bound than the default of 50 ms.
  measuredFrames('sweeping three months', sweeping, 16);
  measuredFrames('dragging across the heart history', dragging);
});
