/*
 * Times the frames of drawing with a pen over a day that is already full, and of typing a note
 * while answers come late. Both tests fill in the same sample, whose dots and stretches follow one
 * sine curve through yesterday. The stroke is sent as raw pen events and measured in two parts,
 * the moves and then the release, because the release has its own work to do.
 */
import type { Sample } from '#server/family.ts';
import { addMoment, addReading } from '#server/health/feelings/moments.ts';
import { setupOf } from '#server/health/feelings/stored.ts';
import { addStretch } from '#server/health/feelings/stretches.ts';
import { later } from '#server/health/sampleCalendar.ts';
import { sampleDays } from '#server/sampling.ts';
import { frameBound, framesWhile, measured, measuredFrames } from './measure.ts';
import { signIn, test } from './test.ts';

/**
 * Minutes count from 07:00 yesterday, and values swing between 20 and 80. The dots are 24 minutes
 * apart, the last at 22:36.
 */
const writeFullDays: Sample = (services, userId) => {
  const { store, zone } = services;
  const now = services.now().toISOString();
  const health = { store, userId, zone, now, areas: [] };
  const { at, day } = sampleDays(services);
  const { feelings, levels } = setupOf(health);
  const level_uuid = levels[0]?.uuid ?? '';
  const pointAt = (minutes: number) => ({
    at: later(at(1, '07:00'), minutes),
    value: 50 + 30 * Math.sin(minutes / 70),
  });
  for (let index = 0; index < 40; index += 1) {
    const dot = pointAt(index * 24);
    addReading(health, { level_uuid, value: Math.round(dot.value) }, dot.at);
  }
  // Each stretch has ten points over 90 minutes and the next one starts after 120, so 30 minutes
  // stay free between them and none overlap. The last runs from 21:00 to 22:30.
  for (let index = 0; index < 8; index += 1) {
    const points = Array.from({ length: 10 }, (_, step) => pointAt(index * 120 + step * 10));
    addStretch(health, { date: day(1), level_uuid, points, arrived: 'drawn' });
  }
  // Goes round the feelings in order, so 30 moments are spread over them as evenly as their number
  // allows.
  for (let index = 0; index < 30; index += 1) {
    const feeling_uuid = feelings[index % feelings.length]?.uuid ?? '';
    addMoment(health, { feeling_uuid, tag_uuids: [], note: null, level_values: [] });
  }
};

test('Drawing a day with 40 dots and 8 stretches', async ({ page, server, fill }) => {
  // Each of the 600 moves waits for a frame.
  test.setTimeout(180_000);
  fill(writeFullDays);
  await signIn(page, server);
  await page.goto('/health/feelings');
  await page.getByRole('link', { name: 'Draw yesterday' }).click();
  const box = await page.getByRole('img', { name: /^Energy yesterday/ }).boundingBox();
  if (!box) throw new Error('There is no canvas.');
  await page.waitForLoadState('networkidle');
  // Playwright's own mouse has no pointer type, so the events go through the DevTools protocol,
  // which only Chromium offers. Step 0 is 14 px from the left edge and step 600 is 14 px from the
  // right. The height follows a wave of 70 px around 160 px below the top, with up to 2 px of
  // jitter; step 300 is halfway across, about 226 px down.
  const pen = await page.context().newCDPSession(page);
  const act = (type: 'mousePressed' | 'mouseMoved' | 'mouseReleased', step: number) =>
    pen.send('Input.dispatchMouseEvent', {
      type,
      pointerType: 'pen',
      button: 'left',
      x: box.x + 14 + (step / 600) * (box.width - 28),
      y: box.y + 160 + 70 * Math.sin(step / 40) + (step % 3),
    });

  const drawing = await framesWhile(page, async () => {
    await act('mousePressed', 0);
    for (let step = 1; step <= 600; step += 1) await act('mouseMoved', step);
  });
  // The pen is lifted at the same point as the last move, so the stroke gets no longer here. The
  // 300 ms take in the drawing that follows.
  const lifting = await framesWhile(page, async () => {
    await act('mouseReleased', 600);
    await page.waitForTimeout(300);
  });
  await page.getByRole('button', { name: 'Next' }).waitFor();

  measuredFrames('a stroke of 600 moves', drawing, 16);
  measured('lifting the pen to the fitted curve', Math.max(...lifting), 'ms', frameBound);
});

test("The check-in's note with 30 moments and slow answers", async ({ page, server, fill }) => {
  fill(writeFullDays);
  await signIn(page, server);
  await page.goto('/health/feelings/check-in');
  await page.getByRole('button', { name: 'Calm', exact: true }).click();
  for (let step = 0; step < 3; step += 1) await page.getByRole('button', { name: 'Skip' }).click();
  await page.getByLabel('Note on this moment').click();
  // Added after the steps that lead to the note, so that only requests made from here on wait.
  // fallback hands the request to any handler set up earlier, where continue would go straight to
  // the network.
  await page.route('**/api/v1/health/**', (route) => {
    setTimeout(() => route.fallback().catch(() => {}), 300);
  });
  const typing = await framesWhile(page, () =>
    page.keyboard.type('calm water'.repeat(10), { delay: 100 }),
  );
  measuredFrames('typing 100 characters', typing);
});
