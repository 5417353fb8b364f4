/*
 * Fills an instance with provider keys and 90 days of usage up to today. Each day gets one level
 * of activity, from which its searches and tokens are derived. All figures draw on one random
 * sequence, so adding or moving a call of `amount` changes those after it.
 */
import { addDays } from '#/ui/dates/dates.ts';
import type { Sample } from '../family.ts';
import { seededRandom } from '../sampling.ts';
import { firstSettings, settingsRecords } from './providers.ts';
import { searchDays, type TokenRow, tokenDays, utcDay } from './usage.ts';

/**
 * The made-up keys are locked like real ones, so the settings show two providers as configured and
 * Mojeek without a key.
 */
export const writeSampleKeys: Sample = ({ store, vault }) => {
  settingsRecords(store).save('all', {
    ...firstSettings,
    keys: {
      deepseek: vault.lock('sk-sample-key-that-opens-nothing'),
      deepgram: vault.lock('dg-sample-key-that-opens-nothing'),
    },
  });
};

/** Ninety days that rise slowly, drop at weekends and never look alike. */
export const writeSampleUsage: Sample = ({ store, now }) => {
  const today = utcDay(now());
  const random = seededRandom('usage');
  for (let index = 0; index < 90; index += 1) {
    // Index 0 is 89 days ago and index 89 is today.
    const day = addDays(today, index - 89);
    const weekend = [0, 6].includes(new Date(day).getUTCDay());
    // Rises from 0.6 to 1.045 on weekdays. A weekend has 45% of that, so 1 becomes 0.45.
    const busy = (0.6 + index / 200) * (weekend ? 0.45 : 1);
    // `most` is a scale and not a limit: a draw near 1 gives 1.4 times the day's level, so
    // `amount(22)` can reach 32 at the end.
    const amount = (most: number) => Math.round(most * busy * (0.6 + 0.8 * random.next()));

    const searches = (provider: string, count: number, failed: number) => ({
      provider,
      searches: count,
      succeeded: count - failed,
      failed,
      upstream_requests: count + failed * 2 + amount(3),
      result_count: (count - failed) * 8,
      duration_ms: count * (700 + amount(500)),
    });
    const yahoo = amount(22);
    // Every ninth day has up to two failures, capped so that they can't exceed the searches.
    // Mojeek appears only in the first 40 days.
    searchDays(store).save(day, {
      day,
      rows: [
        searches('yahoo', yahoo, index % 9 === 4 ? Math.min(2, yahoo) : 0),
        ...(index < 40 ? [searches('mojeek', amount(9), 0)] : []),
      ],
    });

    const tokens = (model: string, source: string, requests: number): TokenRow => {
      const prompt = requests * (2100 + amount(900));
      const completion = requests * (320 + amount(200));
      // On every eleventh day one request fails and reports no usage. On a day without requests
      // the cap keeps this at 0.
      const unreported = index % 11 === 7 ? Math.min(1, requests) : 0;
      return {
        model,
        source,
        requests,
        prompt_tokens: prompt,
        completion_tokens: completion,
        total_tokens: prompt + completion,
        cached_tokens: Math.round(prompt * 0.58),
        reasoning_tokens: Math.round(completion * 0.22),
        with_usage: requests - unreported,
        failed: unreported,
      };
    };
    tokenDays(store).save(day, {
      day,
      rows: [
        tokens('deepseek-flash', 'chat', amount(34)),
        tokens('deepseek-v4-pro', 'chat', amount(8)),
        tokens('deepseek-flash', 'journal', amount(5)),
      ],
    });
  }
};
