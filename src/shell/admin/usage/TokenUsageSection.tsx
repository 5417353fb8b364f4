/*
 * Shows the model tokens used over a number of days: totals, a daily chart, a line of details and
 * a table by model. `TokenUsageSection` does the reading and hands the loaded record to
 * `TokenFigures`, which does the drawing. Requests whose response had no token count are treated
 * separately throughout, since they add to the number of requests but not to the tokens.
 */
import { Coins } from 'lucide-react';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { AdminSectionHeader } from '../AdminSectionHeader.tsx';
import { AdminTable, type Column } from '../AdminTable.tsx';
import { useTokenUsage } from '../client.ts';
import type { ModelTokenUsage, TokenUsage } from '../records.ts';
import { countColumn } from './countColumn.ts';
import { DailyBarChart } from './DailyBarChart.tsx';
import { formatCount } from './figures.ts';
import { TrackingSince } from './TrackingSince.tsx';
import { UsageStats } from './UsageStats.tsx';
import styles from './usage.module.css';

/**
 * `days` goes unchanged to the query hook. The loaded record is spread into props, so the fields
 * of `TokenUsage` are the props of `TokenFigures`, and renaming one affects both.
 */
export function TokenUsageSection({ days }: { days: number }) {
  return (
    <>
      <AdminSectionHeader
        title="Token usage"
        icon={<Coins size={18} aria-hidden="true" />}
        caption="DeepSeek tokens reported for Ostrel chat and journal completions."
      />
      <Loaded
        read={useTokenUsage(days)}
        loading="Loading token usage…"
        failed="Unable to load token usage."
        canRetry
      >
        {(usage) => <TokenFigures {...usage} />}
      </Loaded>
    </>
  );
}

/**
 * The chart stacks only prompt and completion tokens. Cached and reasoning tokens are already
 * contained in those, so stacking them too would count them twice; they get a line of text
 * instead. The table's key joins source and model, because the same model may have one row for
 * chat and another for the Journal.
 */
function TokenFigures({ totals, daily, models, tracking_since }: TokenUsage) {
  // With 120 requests of which 117 reported usage, 3 are unreported and the notice appears. At 0
  // it is left out.
  const unreported = totals.requests - totals.with_usage;
  return (
    <>
      <UsageStats
        figures={[
          ['Total tokens', formatCount(totals.total_tokens)],
          ['Prompt tokens', formatCount(totals.prompt_tokens)],
          ['Completion tokens', formatCount(totals.completion_tokens)],
          ['Model requests', formatCount(totals.requests)],
        ]}
      />
      <DailyBarChart
        title="Tokens"
        series={[
          { label: 'Prompt tokens', color: 'primary' },
          { label: 'Completion tokens', color: 'secondary' },
        ]}
        points={daily.map(({ day, prompt_tokens, completion_tokens }) => ({
          day,
          values: [prompt_tokens, completion_tokens],
        }))}
      />
      <p className={styles.line}>
        {formatCount(totals.cached_tokens)} cached prompt tokens ·{' '}
        {formatCount(totals.reasoning_tokens)} reasoning tokens · {formatCount(totals.failed)}{' '}
        failed requests
      </p>
      {unreported > 0 && (
        <Notice tone="info">
          Token counts were not reported for {formatCount(unreported)} requests. These requests are
          excluded from token totals.
        </Notice>
      )}
      <AdminTable
        label="Token usage by model"
        columns={modelColumns}
        rows={models}
        keyOf={({ model, source }) => `${source}/${model}`}
        emptyText="No model requests in this period."
        cardsOnPhone
      />
      <p className={styles.note}>
        Cached tokens are part of prompt tokens; reasoning tokens are part of completion tokens.
        Counts come from provider responses, not estimates. Interrupted calls may have no usage
        report. <TrackingSince moment={tracking_since} />
      </p>
    </>
  );
}

/**
 * Any source other than 'chat' is labelled as the Journal, so a new source would need its own case
 * here. 'Missing counts' is the same subtraction as `unreported` above, made for each row, and
 * shows which models the notice is about.
 */
const modelColumns: Column<ModelTokenUsage>[] = [
  { name: 'Model', cell: ({ model }) => model },
  { name: 'Source', cell: ({ source }) => (source === 'chat' ? 'Ostrel chat' : 'Journal') },
  countColumn('Requests', (row) => row.requests),
  countColumn('Prompt', (row) => row.prompt_tokens),
  countColumn('Completion', (row) => row.completion_tokens),
  countColumn('Total', (row) => row.total_tokens),
  countColumn('Missing counts', (row) => row.requests - row.with_usage),
];
