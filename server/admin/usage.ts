/*
 * Stores usage as one record for each day and adds it up for the administrators' pages. Callers
 * pass the days they want, and the totals, the daily figures and the groups are all summed from
 * the rows of those days. Storage is measured when asked for instead of being recorded.
 */
import type {
  ModelTokenUsage,
  SearchProviderUsage,
  SearchUsage,
  StorageUsage,
  TokenUsage,
} from '#/shell/admin/records.ts';
import type { Store } from '../store.ts';

/**
 * The duration is kept for the totals, and isn't given for each provider.
 */
type SearchDay = { day: string; rows: (SearchProviderUsage & { duration_ms: number })[] };
export type TokenRow = ModelTokenUsage &
  Pick<TokenUsage['totals'], 'cached_tokens' | 'reasoning_tokens' | 'failed'>;
type TokenDay = { day: string; rows: TokenRow[] };

export const searchDays = (store: Store) => store.records<SearchDay>('search-usage', 'server');
export const tokenDays = (store: Store) => store.records<TokenDay>('token-usage', 'server');

/**
 * The daily list follows `days` and not the records, so a day without a record shows zeros. A
 * provider with no rows in the period is left out.
 */
export function searchUsage(store: Store, days: string[]): SearchUsage {
  const recorded = searchDays(store);
  const rowsOf = (day: string) => recorded.get(day)?.rows ?? [];
  const rows = days.flatMap(rowsOf);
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

export function tokenUsage(store: Store, days: string[]): TokenUsage {
  const recorded = tokenDays(store);
  const rowsOf = (day: string) => recorded.get(day)?.rows ?? [];
  const rows = days.flatMap(rowsOf);
  // The key only removes duplicates: `chat/deepseek-flash` and `journal/deepseek-flash` stay
  // apart, while the same pair on several days gives one entry.
  const models = new Map(
    rows.map(({ model, source }) => [`${source}/${model}`, { model, source }]),
  );
  // Unlike the other figures, `tracking_since` looks at every recorded day and not just the
  // requested ones.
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

export function storageUsage(store: Store): StorageUsage {
  // A bucket without a label of its own is shown under its plain name.
  const files = store.fileSizes('chat-files').map((row) => ({
    label: bucketLabels[row.bucket] ?? row.bucket,
    ...row,
  }));
  const databases = [{ name: 'ostrel', size_bytes: store.size() }];
  const total = sums([...files, ...databases], ['size_bytes']).size_bytes;
  return { total_bytes: total, files, databases };
}

const bucketLabels: Record<string, string> = {
  'chat-files': 'Chat files',
  avatars: 'Profile photos',
  'custom-icons': 'Custom icons',
};

/**
 * Adds up the named figures and drops the other fields. Rows with 2 and 1 under `failed` give `{
 * failed: 3 }`, and no rows give 0 for each figure.
 */
function sums<Figure extends string>(
  rows: readonly Record<Figure, number>[],
  figures: readonly Figure[],
): Record<Figure, number> {
  const total = (figure: Figure) => rows.reduce((sum, row) => sum + row[figure], 0);
  // `fromEntries` loses the names of the keys, so the type has to be stated again.
  return Object.fromEntries(figures.map((figure) => [figure, total(figure)])) as Record<
    Figure,
    number
  >;
}

/**
 * Takes the first record as the earliest, so the list must be in order of day. Without records the
 * answer is null.
 */
const firstMoment = ([first]: { day: string }[]) => (first ? `${first.day}T00:00:00Z` : null);
/**
 * The day in UTC, whatever the server's time zone: half past midnight on 9 March in Berlin is
 * still '2026-03-08'.
 */
export const utcDay = (moment: Date) => moment.toISOString().slice(0, 10);
