/*
 * Adds up the usage of web searches, tokens and storage for administrators. Searches and tokens
 * are kept as one record per UTC day with a row for each provider or model, and a request picks
 * the days, flattens their rows and sums the figures it needs. Storage is measured from the store
 * at the time of the request. The sample writer fills the same daily records, so its figures take
 * the same path as real ones.
 */
import type {
  ModelTokenUsage,
  SearchProviderUsage,
  SearchUsage,
  StorageUsage,
  TokenUsage,
} from '#/shell/admin/records.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { adminsOnly, type Family, type Request } from './family.ts';
import type { Store } from './store.ts';

/** What the whole instance uses: web searches, tokens and storage. */
export const adminUsage: Family = {
  name: 'ai/admin',
  routes: (api, { store, now }) => {
    api.use(adminsOnly);
    const daysAskedFor = (c: Request) => {
      // Without a usable number this is 30, and the bounds keep the list between one day and a
      // year.
      const count = Math.min(365, Math.max(1, Number(c.req.query('days')) || 30));
      const today = utcDay(now());
      // With a count of 30 the offsets run from -29 to 0, so today is the last entry.
      return Array.from({ length: count }, (_, index) => addDays(today, index - count + 1));
    };
    api.get('/search-usage', (c) => c.json({ data: searchUsage(store, daysAskedFor(c)) }));
    api.get('/token-usage', (c) => c.json({ data: tokenUsage(store, daysAskedFor(c)) }));
    api.get('/storage', (c) => c.json({ data: storageUsage(store) }));
  },
  sample: ({ store, now }) => writeSampleUsage(store, utcDay(now())),
};

/**
 * One day's record. The duration is stored per row but only leaves in the totals.
 */
type SearchDay = { day: string; rows: (SearchProviderUsage & { duration_ms: number })[] };
/**
 * The three added figures appear in the totals, not in the list of models.
 */
type TokenRow = ModelTokenUsage &
  Pick<TokenUsage['totals'], 'cached_tokens' | 'reasoning_tokens' | 'failed'>;
type TokenDay = { day: string; rows: TokenRow[] };

/**
 * The day is both the key and a field: lookups use the key, `firstMoment` the field.
 */
const searchDays = (store: Store) => store.records<SearchDay>('search-usage', 'server');
const tokenDays = (store: Store) => store.records<TokenDay>('token-usage', 'server');

function searchUsage(store: Store, days: string[]): SearchUsage {
  const recorded = searchDays(store);
  // A day without a record has no rows, so it still appears in `daily`, with zeros, and the chart
  // has no gaps.
  const rowsOf = (day: string) => recorded.get(day)?.rows ?? [];
  const rows = days.flatMap(rowsOf);
  // The set keeps each provider once, in the order of its first appearance in the chosen days.
  // `tracking_since` looks at the whole record list instead, so it doesn't move with the chosen
  // range.
  return {
    totals: sums(rows, ['searches', 'upstream_requests', 'failed', 'duration_ms']),
    daily: days.map((day) => ({ day, ...sums(rowsOf(day), ['succeeded', 'failed']) })),
    providers: [...new Set(rows.map((row) => row.provider))].map((provider) => ({
      provider,
      ...sums(
        rows.filter((row) => row.provider === provider),
        ['searches', 'succeeded', 'failed', 'upstream_requests', 'result_count'],
      ),
    })),
    tracking_since: firstMoment(recorded.list()),
  };
}

const modelFigures = [
  'requests',
  'prompt_tokens',
  'completion_tokens',
  'total_tokens',
  'with_usage',
] as const;

function tokenUsage(store: Store, days: string[]): TokenUsage {
  const recorded = tokenDays(store);
  const rowsOf = (day: string) => recorded.get(day)?.rows ?? [];
  const rows = days.flatMap(rowsOf);
  // One entry per pair of source and model: `chat/deepseek-flash` and `journal/deepseek-flash`
  // stay apart. The pair is kept as the value, so the key never has to be split again.
  const models = new Map(
    rows.map(({ model, source }) => [`${source}/${model}`, { model, source }]),
  );
  return {
    totals: sums(rows, [...modelFigures, 'cached_tokens', 'reasoning_tokens', 'failed']),
    daily: days.map((day) => ({
      day,
      ...sums(rowsOf(day), ['prompt_tokens', 'completion_tokens']),
    })),
    models: [...models.values()].map(({ model, source }) => ({
      model,
      source,
      ...sums(
        rows.filter((row) => row.model === model && row.source === source),
        modelFigures,
      ),
    })),
    tracking_since: firstMoment(recorded.list()),
  };
}

function storageUsage(store: Store): StorageUsage {
  // A bucket without a label is shown under its own name.
  const files = store.fileSizes('chat-files').map((row) => ({
    label: bucketLabels[row.bucket] ?? row.bucket,
    ...row,
  }));
  const databases = [{ name: 'ostrel', size_bytes: store.size() }];
  // Both lists carry `size_bytes`, so files of 300 and 200 bytes and a database of 1000 give 1500.
  const total = sums([...files, ...databases], ['size_bytes']).size_bytes;
  return { total_bytes: total, files, databases };
}

const bucketLabels: Record<string, string> = {
  'chat-files': 'Chat files',
  avatars: 'Profile photos',
  'custom-icons': 'Custom icons',
};

/**
 * Adds up each named figure over the rows: `searches` of 4 and 6 gives `{ searches: 10 }`. Without
 * rows each figure is 0, and fields that aren't named are left out.
 */
function sums<Figure extends string>(
  rows: readonly Record<Figure, number>[],
  figures: readonly Figure[],
): Record<Figure, number> {
  const total = (figure: Figure) => rows.reduce((sum, row) => sum + row[figure], 0);
  return Object.fromEntries(figures.map((figure) => [figure, total(figure)])) as Record<
    Figure,
    number
  >;
}

/**
 * Takes the first record as the earliest, so it relies on the order of the list. An empty list
 * gives null.
 */
const firstMoment = ([first]: { day: string }[]) => (first ? `${first.day}T00:00:00Z` : null);
/**
 * The ISO text is in UTC, so the day changes at midnight UTC wherever the server runs.
 */
const utcDay = (moment: Date) => moment.toISOString().slice(0, 10);

/** Ninety days that rise a little, rest at the weekend and never look alike. */
function writeSampleUsage(store: Store, today: string): void {
  for (let index = 0; index < 90; index += 1) {
    // Index 0 is 89 days ago and index 89 is today.
    const day = addDays(today, index - 89);
    // A bare date is read as midnight UTC, so the weekday has to be taken in UTC too.
    const weekend = [0, 6].includes(new Date(day).getUTCDay());
    // Grows from 0.6 on the first day to 1.045 on the last; a weekend keeps 45% of that.
    const busy = (0.6 + index / 200) * (weekend ? 0.45 : 1);
    // Varies `most` by a factor from 0.6 to 1.4 on top of the day's level. The salt gives figures
    // of the same day different noise.
    const amount = (most: number, salt: number) =>
      Math.round(most * busy * (0.6 + 0.8 * noise(index * 7 + salt)));

    // Keeps the figures consistent: 10 searches with 2 failed give 8 that succeeded and 64
    // results.
    const searches = (provider: string, count: number, failed: number) => ({
      provider,
      searches: count,
      succeeded: count - failed,
      failed,
      upstream_requests: count + failed * 2 + amount(3, 1),
      result_count: (count - failed) * 8,
      duration_ms: count * (700 + amount(500, 2)),
    });
    // `Math.min` below keeps the failures from exceeding the searches. Mojeek fills only the
    // oldest 40 days, so a longer range shows two providers and the last 30 days one.
    const yahoo = amount(22, 3);
    searchDays(store).save(day, {
      day,
      rows: [
        searches('yahoo', yahoo, index % 9 === 4 ? Math.min(2, yahoo) : 0),
        ...(index < 40 ? [searches('mojeek', amount(9, 4), 0)] : []),
      ],
    });

    const tokens = (model: string, source: string, requests: number): TokenRow => {
      const prompt = requests * (2100 + amount(900, 5));
      const completion = requests * (320 + amount(200, 6));
      // Every eleventh day one request fails without reported usage, unless there were none.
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
        tokens('deepseek-flash', 'chat', amount(34, 7)),
        tokens('deepseek-v4-pro', 'chat', amount(8, 8)),
        tokens('deepseek-flash', 'journal', amount(5, 9)),
      ],
    });
  }
}

/** The same number between 0 and 1 for the same seed. */
function noise(seed: number): number {
  // The fraction of a large sine value looks random but depends on the seed alone, so a sample for
  // the same day comes out the same. `Math.floor` keeps it from 0 up to 1 for negative values too.
  const value = Math.sin(seed * 12.9898) * 43758.5453;
  return value - Math.floor(value);
}
