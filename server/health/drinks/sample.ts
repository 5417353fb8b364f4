/*
 * Writes water and coffee events for the sample days, timed from the end of each night and left
 * out if they would lie in the future.
 */
import type { Coffee, WaterDrink } from '#/apps/health/records.ts';
import { seededRandom } from '../../sampling.ts';
import type { Health } from '../area.ts';
import { addEvent } from '../events.ts';
import { later, type SampleCalendar } from '../sampleCalendar.ts';

/** In days ago: days without any records. */
const forgotten = [18, 45, 46];

export function writeSampleDrinks(health: Health, { days, isPast }: SampleCalendar): void {
  const { between, chance } = seededRandom('drinks');
  for (const { daysAgo, night, waterMl, coffees } of days) {
    if (forgotten.includes(daysAgo)) continue;

    // Spread over the thirteen hours after getting up.
    for (let drunk = 0; drunk < waterMl; ) {
      // The first drink is 250 ml, and 500 is possible only while that much is left. With 1500 ml
      // planned and 750 drunk, the next one comes 390 minutes after getting up, plus 5 to 45.
      const amount_ml = drunk > 0 && waterMl - drunk >= 500 && chance(0.35) ? 500 : 250;
      const started_at = later(
        night.ended_at,
        Math.round((drunk / waterMl) * 780) + between(5, 45),
      );
      // Counted before the check, so that the loop also ends when drinks are skipped.
      drunk += amount_ml;
      if (!isPast(started_at)) continue;
      addEvent<WaterDrink>(health, { type: 'water', started_at, details: { amount_ml } });
    }

    for (let cup = 0; cup < coffees; cup++) {
      const started_at = later(night.ended_at, cup * 170 + between(25, 70));
      if (!isPast(started_at)) continue;
      addEvent<Coffee>(health, { type: 'coffee', started_at, details: { drink: 'Coffee' } });
    }
  }
}
