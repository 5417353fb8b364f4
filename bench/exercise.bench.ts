/*
 * Times the frames of a workout in progress while each answer is held back, and of the charts for
 * an exercise and for body weight. The samples are written before signing in: completed workouts
 * from one routine, then one that is started and left open, and two weights a day for a year. The
 * charts count as drawn once the last expected circle is there, so the numbers of samples and of
 * circles have to change together.
 */
import { Body } from '#server/exercise/body.ts';
import { builtInExercises } from '#server/exercise/builtIn.ts';
import { Library } from '#server/exercise/library.ts';
import { sampleTarget } from '#server/exercise/sample.ts';
import { Workouts } from '#server/exercise/workouts.ts';
import type { Sample } from '#server/family.ts';
import { sampleDays } from '#server/sampling.ts';
import { framesWhile, measuredFrames } from './measure.ts';
import { signIn, test } from './test.ts';

/** This many workouts of twelve exercises with six sets each, plus one in progress. */
const writeWorkouts =
  (count: number): Sample =>
  (services, userId) => {
    const workouts = new Workouts(services, userId);
    const { at } = sampleDays(services);
    const targets = (kg: number) =>
      builtInExercises
        .slice(0, 12)
        .map(({ uuid }) => sampleTarget(uuid, 6, { target_reps: 8, target_weight_kg: kg }));
    const routine = new Library(services, userId).saveRoutine({
      name: 'Everything',
      description: null,
      exercises: targets(80),
    });
    // Written oldest first and two days apart, so 400 workouts reach back 800 days. The weight
    // rises towards today by 1 kg about every 15 workouts: 400 workouts ago it is 80 - 27 = 53 kg,
    // and in the last seven it is 80 kg.
    for (let ago = count; ago > 0; ago -= 1) {
      const times = { started_at: at(ago * 2, '18:00'), ended_at: at(ago * 2, '19:00') };
      workouts.addCompleted({ ...routine, exercises: targets(80 - Math.round(ago / 15)) }, times);
    }
    // Started after the completed ones, so that the open workout has earlier ones to look back on.
    workouts.start(routine.uuid);
  };

const writeWeights: Sample = (services, userId) => {
  const body = new Body(services, userId);
  const { at } = sampleDays(services);
  const rest = { notes: null, body_fat_pct: 20, waist_cm: 85, chest_cm: null, hips_cm: null };
  // From 79.65 kg a year ago down to 76.01 kg yesterday, with two points a day for 365 days, which
  // makes the 730 that the chart has to show.
  for (let ago = 365; ago > 0; ago -= 1) {
    for (const time of ['07:00', '21:00'])
      body.measure({ ...rest, weight_kg: 76 + ago / 100, measured_at: at(ago, time) });
  }
};

test('A workout of 72 sets with 400 before it, answers in 300 ms', async ({
  page,
  server,
  fill,
}) => {
  fill(writeWorkouts(400));
  await signIn(page, server);
  // The other apps' screens are fetched in the first idle moments.
  await page.waitForLoadState('networkidle');
  // Set only once the page is idle, so that signing in is not slowed down. A request may be gone
  // by the time its 300 ms are over; the empty catch keeps that from failing the test.
  await page.route('**/api/v1/fitness/**', (route) =>
    setTimeout(() => route.continue().catch(() => {}), 300),
  );
  await page.getByRole('link', { name: 'Exercise', exact: true }).first().click();
  await page.getByRole('link', { name: 'Resume workout' }).click();
  // The twelfth of these texts, one for each exercise in the routine: before it appears, late
  // answers could still fall into the typing.
  await page.getByText('Last time:').nth(11).waitFor();

  await page.getByLabel('Reps').first().click();
  measuredFrames(
    'typing',
    await framesWhile(page, () => page.keyboard.type('1234', { delay: 150 })),
  );
  const done = page.locator('[aria-label^="Complete set"]');
  const ticking = await framesWhile(page, async () => {
    // 1,200 ms for each set leaves room for the 300 ms answer and for the drawing after it.
    for (let index = 0; index < 4; index += 1) {
      await done.nth(index).click();
      await page.waitForTimeout(1200);
    }
  });
  measuredFrames('Done, and the reads after it', ticking);
});

test('An exercise with 600 workouts; Body with 730 measurements', async ({
  page,
  server,
  fill,
}) => {
  fill(writeWorkouts(600));
  fill(writeWeights);
  await signIn(page, server);
  const open = (path: string) => page.locator(`a[href="${path}"]`).first().click();
  // nth counts from zero, so for 600 points this waits for circle 599. The half second after it
  // takes in frames that follow the last circle.
  const drawn = async (points: number) => {
    await page
      .locator('figure circle')
      .nth(points - 1)
      .waitFor();
    await page.waitForTimeout(500);
  };
  await open('/exercise');
  await open('/exercise/exercises');
  await page.waitForTimeout(1000);
  const opening = await framesWhile(page, async () => {
    await open(`/exercise/exercises/${builtInExercises[0]?.uuid}`);
    await drawn(600);
  });
  measuredFrames('opening the exercise', opening);

  await open('/health');
  await page.waitForTimeout(1000);
  const year = await framesWhile(page, async () => {
    await open('/health/body');
    await page.locator('[aria-label="Chart range"]').selectOption('365');
    await drawn(730);
  });
  measuredFrames('opening Body, then its year', year);
});
