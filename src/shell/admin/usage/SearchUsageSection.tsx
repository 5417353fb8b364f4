/*
 * Shows how much web searching was done over a number of days: total figures, a daily chart and a
 * table by provider. One read supplies all three, so they appear together or are replaced together
 * by the loading or error text. The section does little arithmetic itself; it reshapes the records
 * into the label and value pairs, points and rows that the shared components take.
 */
import { Search } from 'lucide-react';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { AdminSectionHeader } from '../AdminSectionHeader.tsx';
import { AdminTable, type Column } from '../AdminTable.tsx';
import { useSearchUsage } from '../client.ts';
import type { SearchProviderUsage } from '../records.ts';
import { countColumn } from './countColumn.ts';
import { DailyBarChart } from './DailyBarChart.tsx';
import { formatAverageDuration, formatCount } from './figures.ts';
import { TrackingSince } from './TrackingSince.tsx';
import { UsageStats } from './UsageStats.tsx';
import styles from './usage.module.css';

/**
 * `days` is handed straight to the query hook, so the caller decides the period. The daily points
 * are built as [succeeded, failed], which must stay in the order of the chart's series, or the
 * failures would be drawn in the colour of the successes. The average is given the summed duration
 * and the number of searches, not a ready average.
 */
export function SearchUsageSection({ days }: { days: number }) {
  return (
    <>
      <AdminSectionHeader
        title="Search usage"
        icon={<Search size={18} aria-hidden="true" />}
        caption="General web searches across all users. Watch and nutrition lookups use their own sources."
      />
      <Loaded
        read={useSearchUsage(days)}
        loading="Loading search usage…"
        failed="Unable to load search usage."
        canRetry
      >
        {({ totals, daily, providers, tracking_since }) => (
          <>
            <UsageStats
              figures={[
                ['Searches', formatCount(totals.searches)],
                ['Outbound attempts', formatCount(totals.upstream_requests)],
                ['Failed searches', formatCount(totals.failed)],
                ['Average duration', formatAverageDuration(totals.duration_ms, totals.searches)],
              ]}
            />
            <DailyBarChart
              title="Searches"
              series={[
                { label: 'Succeeded', color: 'primary' },
                { label: 'Failed', color: 'danger' },
              ]}
              points={daily.map(({ day, succeeded, failed }) => ({
                day,
                values: [succeeded, failed],
              }))}
            />
            <AdminTable
              label="Search usage by provider"
              columns={providerColumns}
              rows={providers}
              keyOf={({ provider }) => provider}
              cardsOnPhone
            />
            <p className={styles.note}>
              Outbound attempts include retries and redirects. Provider billing may differ. Queries
              and API keys are not stored in usage records.{' '}
              <TrackingSince moment={tracking_since} />
            </p>
          </>
        )}
      </Loaded>
    </>
  );
}

/**
 * An id that is not listed here is shown as 'Yahoo', which is how `yahoo` itself gets its name.
 * Another provider therefore needs an entry, or its row would carry the wrong label.
 */
const providerNames: Record<string, string> = { mojeek: 'Mojeek', brave: 'Brave' };

/**
 * Defined outside the component, so the same array serves every draw. The rows are keyed by
 * provider, which requires at most one row for each.
 */
const providerColumns: Column<SearchProviderUsage>[] = [
  { name: 'Provider', cell: ({ provider }) => providerNames[provider] ?? 'Yahoo' },
  countColumn('Searches', (row) => row.searches),
  countColumn('Succeeded', (row) => row.succeeded),
  countColumn('Failed', (row) => row.failed),
  countColumn('Outbound attempts', (row) => row.upstream_requests),
  countColumn('Results', (row) => row.result_count),
];
