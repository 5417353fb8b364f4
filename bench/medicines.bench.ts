/*
 * Measures the medicine screen with a full shelf: opening it, ticking a dose, and one run of its
 * half-minute timers. The sample replaces the stored medicines, then writes stock, doses and
 * remedy uses. The test waits until scripts stop loading before it measures. Each step goes
 * through `framesWhile`, and the requests after the tick are counted by a listener that is added
 * just before it.
 */
import { defaultSymptomSettings } from '#/apps/health/symptoms/records.ts';
import type { Sample } from '#server/family.ts';
import type { Health } from '#server/health/area.ts';
import { saveIntake } from '#server/health/intakes.ts';
import { removeMedicine } from '#server/health/medicines/medicines.ts';
import { changeStock } from '#server/health/medicines/stock.ts';
import { addAsNeededMedicine, storedMedicines } from '#server/health/medicines/stored.ts';
import { addUse, remedyFor } from '#server/health/symptoms/remedies.ts';
import { saveSymptom } from '#server/health/symptoms/symptoms.ts';
import { sampleDays } from '#server/sampling.ts';
import { framesWhile, measured, measuredFrames } from './measure.ts';
import { signIn, test } from './test.ts';

/** 16 scheduled medicines with 40 doses a day, 4 as needed, and 7 symptoms beside the sample's 3. */
const writeShelf: Sample = (services, userId) => {
  const { store, now, zone } = services;
  const health: Health = { store, userId, now: now().toISOString(), zone, areas: [] };
  const { at, day } = sampleDays(services);
  for (const medicine of storedMedicines(health).list()) removeMedicine(health, medicine);
  const shelf = Array.from({ length: 20 }, (_medicine, index) => {
    // The first four get no times. The others get two (even index) or three (odd index): 8 × 2 + 8
    // × 3 = 40 doses a day. Sorting moves 13:00 between the other two.
    const times = ['08:00', '20:00', '13:00'].slice(0, index < 4 ? 0 : 2 + (index % 2)).sort();
    const medicine = addAsNeededMedicine(health, {
      name: `Medicine ${index + 1}`,
      strength: '20 mg',
      form: 'capsule',
      kind: times.length > 0 ? 'scheduled' : 'as_needed',
      starts_on: day(180),
      times: times.map((time) => ({ time, amount: 1, until: null, critical_at: null })),
    });
    // Added the day before the first dose. At most 3 × 180 = 540 capsules are taken, so 900 never
    // run out.
    changeStock(health, medicine, { kind: 'pack', amount: 900, at: at(181, '12:00') });
    for (let ago = 180; ago > 0; ago -= 1) {
      // Leaves out every ninth day, shifted by one for each medicine: index 4 has no doses 176
      // days ago, index 5 none 175 days ago.
      for (const time of (ago + index) % 9 ? times : []) {
        const taken = { status: 'taken', taken_at: at(ago, time), amount: 1 } as const;
        saveIntake(health, {
          dose: { medicine_uuid: medicine.uuid, day: day(ago), time, ...taken },
        });
      }
    }
    return medicine;
  });
  for (let index = 0; index < 7; index += 1) {
    const fields = { name: `Symptom ${index + 1}`, order: 3 + index, archived: false };
    const symptom = saveSymptom(health, { ...defaultSymptomSettings, ...fields });
    // Only the four as-needed medicines serve as remedies, so symptoms 1 and 5 share the first
    // one.
    const remedy = remedyFor(health, symptom, { medicine_uuid: shelf[index % 4]?.uuid ?? '' });
    for (let ago = 430; ago > 0; ago -= 1) addUse(health, remedy, at(ago, '15:00'));
  }
};

test('20 medicines, 40 doses a day, 3,000 remedy uses', async ({ page, server, fill }) => {
  test.setTimeout(120_000);
  fill(writeShelf);
  await page.addInitScript(tickOnDemand);
  await signIn(page, server);
  await page.locator('main').waitFor();
  await page.waitForTimeout(3000);
  // Ends once three seconds pass without a request for a script: the wait then times out, which
  // counts as false.
  for (let isFetching = true; isFetching; ) {
    isFetching = await page.waitForRequest('**/*.js', { timeout: 3000 }).then(Boolean, () => false);
  }

  // By selector: a search by role would itself keep the page busy.
  const measure = async (what: string, act: () => Promise<unknown>) => {
    const frames = await framesWhile(page, async () => {
      await act();
      await page.waitForTimeout(3000);
    });
    measuredFrames(what, frames);
  };
  await measure('opening', () => page.locator('a[href="/medicine"]').first().click());

  const requests: string[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/health/')) requests.push(`${request.method()} ${request.url()}`);
  });
  await measure('ticking a dose', () => page.locator('main [role="switch"]').first().click());
  measured('requests after it', requests.length, 'requests');
  // Counts repeats of the same method and address: GET a, GET a, GET b gives 3 − 2 = 1.
  measured('of these, made twice', requests.length - new Set(requests).size, 'requests');

  await measure('a tick of the clock', () =>
    page.evaluate(() => window.dispatchEvent(new Event('half-a-minute'))),
  );
});

/** Lets the measurement fire the page's half-minute timers, instead of waiting for them. */
function tickOnDemand(): void {
  // Keeps the real function, which the replacement calls. Timers therefore still run by
  // themselves, and callers get an id that `clearInterval` accepts.
  const start = window.setInterval;
  Object.assign(window, {
    setInterval(tick: () => void, interval: number) {
      if (interval === 30_000) window.addEventListener('half-a-minute', tick);
      return start(tick, interval);
    },
  });
}
