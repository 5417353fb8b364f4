/*
 * Measures how smoothly the symptoms screens draw with years of episodes, and how smoothly a long
 * stroke is drawn over a crowded drawing. Each test fills the store through a `Sample` writer
 * before it signs in, then waits in `settled` so that background fetches stay out of the frames.
 * The timed steps run inside `framesWhile`, and their frames go to `measuredFrames` under a name.
 * Both writers use a seeded generator, so that runs can be compared.
 */
import type { Page } from '@playwright/test';
import type { Stroke } from '#/apps/health/symptoms/drawing/records.ts';
import { bodyPlaces } from '#/apps/health/symptoms/places/bodyPlaces.ts';
import { defaultSymptomSettings, detailsAt } from '#/apps/health/symptoms/records.ts';
import type { Sample, Services } from '#server/family.ts';
import type { Health } from '#server/health/area.ts';
import { later } from '#server/health/sampleCalendar.ts';
import { addEpisode } from '#server/health/symptoms/episodes.ts';
import { saveDrawing } from '#server/health/symptoms/media.ts';
import { addUse, remedyFor } from '#server/health/symptoms/remedies.ts';
import { sampleId } from '#server/health/symptoms/sampleHeadaches.ts';
import { saveSymptom, symptomNamed } from '#server/health/symptoms/symptoms.ts';
import { sampleDays, seededRandom } from '#server/sampling.ts';
import { framesWhile, measuredFrames } from './measure.ts';
import { signIn, test } from './test.ts';

/** Waits until every app is prefetched, and the test's own script is in the page. */
async function settled(page: Page): Promise<void> {
  await page.locator('main').waitFor();
  await page.waitForTimeout(3000);
  // Each pass waits up to three seconds for one more script request. A request starts another
  // pass; a timeout becomes false and ends the loop.
  for (let isFetching = true; isFetching; ) {
    isFetching = await page.waitForRequest('**/*.js', { timeout: 3000 }).then(Boolean, () => false);
  }
}

function healthOf({ store, now, zone }: Services, userId: string): Health {
  return { store, userId, now: now().toISOString(), zone, areas: [] };
}

/** Most are headaches; only the episodes of eczema have places. */
const writeYears: Sample = (services, userId) => {
  const health = healthOf(services, userId);
  const { at } = sampleDays(services);
  const { between, pick } = seededRandom('symptoms');
  const added = ['Nausea', 'Dizziness', 'Back pain', 'Heartburn'].map((name, index) =>
    saveSymptom(health, { ...defaultSymptomSettings, name, order: 3 + index, archived: false }),
  );
  // The counts add up to the test's title: 800 + 300 + 4 × 100 = 1,500 episodes, and two uses each
  // give 3,000.
  const shares = [
    { symptom: symptomNamed(health, sampleId(510)), count: 800 },
    { symptom: symptomNamed(health, sampleId(520)), count: 300 },
    ...added.map((symptom) => ({ symptom, count: 100 })),
  ];
  for (const { symptom, count } of shares) {
    const remedies = ['Rest', 'Tea', 'Cold pack'].map((action) =>
      remedyFor(health, symptom, { action }),
    );
    for (let index = 0; index < count; index += 1) {
      // Spreads each symptom over the same 1,825 days, whatever its count: with 800 episodes,
      // index 400 falls 2 + 912 = 914 days back. Starting two days back lets even an episode that
      // begins 800 minutes after 07:00 and lasts 600 end before today.
      const started_at = later(
        at(2 + Math.floor((index * 1825) / count), '07:00'),
        between(0, 800),
      );
      // Drawn even when the symptom has no map, so the random numbers that follow don't depend on
      // it.
      const { key, name } = pick(bodyPlaces.slice(8, 20));
      const episode = addEpisode(health, {
        symptom_uuid: symptom.uuid,
        started_at,
        ended_at: later(started_at, between(60, 600)),
        details: {
          ...detailsAt(symptom.map ? { key, name } : null),
          intensity_updates: [{ at: started_at, intensity: between(2, 9) }],
        },
      });
      // Both come before the earliest possible end, 60 minutes after the start.
      for (const minutes of [10, 50]) {
        addUse(health, pick(remedies), later(started_at, minutes), episode, pick(['yes', 'no']));
      }
    }
  }
};

test('Symptoms with 1,500 episodes and 3,000 uses', async ({ page, server, fill }) => {
  test.setTimeout(120_000);
  fill(writeYears);
  await signIn(page, server);
  await settled(page);

  // By selector: a search by role would itself keep the page busy.
  const open = async (what: string, pressed: string, shown: string) => {
    const frames = await framesWhile(page, async () => {
      await page.locator(pressed).first().click();
      await page.locator(shown).first().waitFor();
      // Keeps recording after the awaited element appears, so late rendering is counted too.
      await page.waitForTimeout(1200);
    });
    measuredFrames(what, frames);
  };
  const symptoms = 'a[href="/symptoms"]';
  const bar = '[aria-label="Over time"] a';
  const all = 'main fieldset button:last-child';
  await open('opening', symptoms, '[aria-label^="Recent episodes."]');
  await open('a symptom', '[aria-label="Open Headache page"]', '[aria-label="Last 30 days"]');
  await open('its history', 'a[href$="/history"]', bar);
  // `nth` counts from zero, so this waits for the 801st link.
  await open('all 800 of it', all, `${bar} >> nth=800`);

  await page.locator(symptoms).first().click();
  await page.locator('[aria-label="Open Eczema page"]').click();
  await page.locator('a[href$="/history"]').click();
  await page.locator(bar).first().waitFor();
  await open('all 300 with places', all, `${bar} >> nth=300`);
});

const writeDrawing: Sample = (services, userId) => {
  const { next } = seededRandom('strokes');
  const strokes = Array.from({ length: 299 }, (_stroke, index): Stroke => {
    // A corner up to 0.8 plus an offset up to 0.2 keeps the points of a stroke within 0 to 1.
    const [x, y] = [next() * 0.8, next() * 0.8];
    const points = Array.from({ length: 12 }, () => ({ x: x + next() * 0.2, y: y + next() * 0.2 }));
    return index % 3 === 1
      ? { tool: 'eraser', width: 0.07, points }
      : { tool: 'pencil', width: 0.04, points };
  });
  saveDrawing(healthOf(services, userId), sampleId(523), {
    date: sampleDays(services).today,
    strokes,
  });
};

test('A stroke of 1,000 points over 299 others', async ({ page, server, fill }) => {
  test.setTimeout(240_000);
  fill(writeDrawing);
  await signIn(page, server);
  await page.goto(`/symptoms/${sampleId(520)}/episodes/${sampleId(523)}/draw`);
  await settled(page);
  for (const tool of ['Pencil', 'Eraser']) {
    await page.getByRole('button', { name: tool }).click();
    measuredFrames(`${tool}, drawing`, await framesWhile(page, () => drawSpiral(page)), 16);
    // `drawSpiral` leaves the button down, so that finishing the stroke is measured apart from
    // drawing it.
    const lifting = await framesWhile(page, async () => {
      await page.mouse.up();
      await page.waitForTimeout(500);
    });
    measuredFrames(`${tool}, lifting`, lifting, 16);
    // Takes the stroke away again, so the eraser also starts over 299 others.
    await page.getByRole('button', { name: 'Undo' }).click();
  }
});

async function drawSpiral(page: Page): Promise<void> {
  const box = await page.locator('[aria-label$=" drawing"]').boundingBox();
  if (!box) throw new Error('There is nothing to draw on.');
  for (let step = 0; step < 1000; step += 1) {
    // Grows from 0.05 to about 0.45 of the width, so the spiral stays within the box sideways. The
    // angle reaches 999 / 20, about 50 radians or eight turns.
    const reach = (0.05 + step / 2500) * box.width;
    await page.mouse.move(
      box.x + box.width / 2 + Math.cos(step / 20) * reach,
      box.y + box.height / 2 + Math.sin(step / 20) * reach,
    );
    // Pressed only once the pointer is on the first point; pressing earlier would start the stroke
    // wherever the pointer was.
    if (step === 0) await page.mouse.down();
  }
}
