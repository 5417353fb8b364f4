/*
 * Measures the shopping screen with years of things: typing in the entry field, opening the list
 * of bought things, and picking another option for a thing. The sample gives things four options
 * each and records purchases for most of them. The test opens one that was not bought for its last
 * step.
 */
import type { Sample } from '#server/family.ts';
import { sampleDays, seededRandom } from '#server/sampling.ts';
import { Purchases } from '#server/shopping/purchases.ts';
import { drawProduct } from '#server/shopping/samplePictures.ts';
import { Things } from '#server/shopping/things.ts';
import { framesWhile, measuredFrames } from './measure.ts';
import { signIn, test } from './test.ts';

const writeYears: Sample = (services, userId) => {
  const things = new Things(services, userId);
  const purchases = new Purchases(services, userId);
  const { at, day } = sampleDays(services);
  const random = seededRandom('shopping');
  // Draws a new amount at every call, so options and their readings differ in price.
  const price = () => ({ amount: `${random.between(5, 200)}.50`, currency: 'EUR' });
  const shop = 'Harbour Goods';
  for (let index = 0; index < 800; index += 1) {
    // Makes 3,200 options with 32,000 price readings in all. The readings of an option go back
    // nine weeks from today.
    const options = ['A', 'B', 'C', 'D'].map((letter) =>
      things.newOption({
        name: `Model ${letter}`,
        shop,
        price: price(),
        price_read_at: at(1, '12:00'),
        price_source: 'page',
        photo_url: drawProduct('lamp', index),
        price_readings: Array.from({ length: 10 }, (_, week) => ({
          price: price(),
          read_at: at(week * 7, '12:00'),
          shop,
          source: 'page',
        })),
      }),
    );
    const { uuid } = things.add({ title: `Thing ${index}`, kind: 'need', options });
    // The last 100 things stay without a purchase, among them "Thing 799", which the test opens.
    if (index >= 700) continue;
    purchases.add(uuid, {
      what: 'Model A',
      option_id: options[0]?.uuid ?? null,
      paid: price(),
      shop,
      on: day(index * 2),
      account_id: null,
    });
  }
};

test('Shopping with 800 things', async ({ page, server, fill }) => {
  fill(writeYears);
  await signIn(page, server);
  await page.waitForLoadState('networkidle');
  await page.getByRole('link', { name: 'Shopping', exact: true }).first().click();
  const bought = page.locator('summary', { hasText: 'Bought' });
  await bought.waitFor();

  await page.getByLabel('Paste a link, or say what you need').click();
  const typing = await framesWhile(page, () => page.keyboard.type('wool socks 41', { delay: 150 }));

  // By then every row above it is rendered, as for a user who scrolls down to it.
  for (let step = 0; step < 8; step += 1) {
    await bought.scrollIntoViewIfNeeded();
    await page.mouse.wheel(0, -600);
    await page.waitForTimeout(200);
  }
  // The last turn of the wheel moved the page up again. Scrolling back here keeps that work out of
  // the measured click.
  await bought.scrollIntoViewIfNeeded();
  await page.waitForTimeout(500);
  const opening = await framesWhile(page, async () => {
    await bought.click();
    await page.waitForTimeout(500);
  });

  await page.getByText('Thing 799', { exact: true }).click();
  await page.getByRole('table').waitFor();
  const picking = await framesWhile(page, async () => {
    // Starts with B and takes a different option each time, so that every round changes the
    // choice.
    for (const name of ['Model B', 'Model C', 'Model D']) {
      await page.getByRole('button', { name }).click();
      await page.getByRole('menuitem', { name: 'This one' }).click();
      await page.waitForTimeout(400);
    }
  });

  measuredFrames('typing', typing);
  measuredFrames('opening "Bought"', opening);
  measuredFrames('picking', picking);
});
