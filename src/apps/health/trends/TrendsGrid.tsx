/*
 * Lays out the trend rows under one another, each with its figure and chart, and keeps the
 * selected bucket for all of them. The answer's days are split at `first` into those shown and
 * those compared with; buckets, plot and figures are derived from them and memoized, so that
 * selecting a day recomputes none of them. Pointer and arrow keys both set `selected`, which swaps
 * the figures for those of that bucket, hides the changes and the axis, and moves a line across
 * the charts. Rows are added over several frames.
 */
import { ChevronRight } from 'lucide-react';
import { Fragment, type KeyboardEvent, memo, useMemo, useState } from 'react';
import { Link } from 'react-router';
import { formatDayLabel } from '#/ui/dates/dates.ts';
import { useWideScreen } from '#/ui/kit/useWidth.ts';
import { useFrameByFrame } from '#/ui/page/useFrameByFrame.ts';
import { HealthTypeLabel } from '../HealthTypeLabel.tsx';
import type { HealthType } from '../healthTypes.ts';
import { trendBuckets } from './buckets.ts';
import { dayAndMonth } from './period.ts';
import { bucketCenterX, type Plot } from './plot.ts';
import type { HealthTrends } from './records.ts';
import { type TrendRow, trendChange, trendFigure, trendRows } from './rows.ts';
import { TrendRowChart } from './TrendRowChart.tsx';
import { TrendRowFigure } from './TrendRowFigure.tsx';
import styles from './TrendsGrid.module.css';

export interface TrendsGridProps {
  answer: HealthTrends;
  /** The first day shown; the answer's earlier days are those that it is compared with. */
  first: string;
  weekly: boolean;
  now: number;
  today: string;
  /** The width of the whole grid, in px. */
  width: number;
  comparisonLabel: string;
}

/** The column of names and figures with its gap, as in the stylesheet. */
const sideWidth = 196 + 16;
/** All rows at once would block the page. */
const rowsAFrame = 4;
/**
 * Holds the place of a row not yet drawn: with 4 of 10 rows drawn, 6 × 64 = 384 px of padding keep
 * the page from growing much as the others arrive.
 */
const usualRowHeight = 64;

/** All rows on one time axis, with the same day or week selected in each. */
export function TrendsGrid({
  answer,
  first,
  weekly,
  now,
  today,
  width,
  comparisonLabel,
}: TrendsGridProps) {
  const wide = useWideScreen();
  // An index into `buckets`, not a date.
  const [selected, setSelected] = useState<number | null>(null);
  const { days, previous, buckets, history } = useMemo(() => {
    // ISO dates sort as text, so comparing strings is enough.
    const days = answer.days.filter(({ date }) => date >= first);
    const previous = answer.days.filter(({ date }) => date < first);
    const buckets = trendBuckets(days, weekly);
    // The buckets shown, preceded by those of the last 7 earlier days, or 28 when weekly.
    // `selected` must not be used as an index into this longer list.
    const history = [...trendBuckets(previous.slice(weekly ? -28 : -7), weekly), ...buckets];
    return { days, previous, buckets, history };
  }, [answer, first, weekly]);
  // Has to stay the same object while the selection moves, or every memoized chart and the axis
  // would render again.
  const plot = useMemo((): Plot => {
    const waterGoal = answer.settings.water_goal_ml;
    // On a wide screen the names stand beside the charts: a grid of 1000 px leaves 1000 - 212 =
    // 788 for the plot. On a narrow one the chart has the full width.
    return { buckets, history, weekly, waterGoal, width: wide ? width - sideWidth : width };
  }, [answer, buckets, history, weekly, wide, width]);
  // Figures for the whole range. Those of a selected bucket are computed while rendering, from
  // that bucket's days alone.
  const rows = useMemo(
    () =>
      trendRows(answer, days).map((row) => ({
        row,
        figure: trendFigure(row, days, now),
        change: trendChange(row, days, previous, now),
      })),
    [answer, days, previous, now],
  );
  // Ten rows take 3 steps of four. The last step gives 12, more than there are, which `slice`
  // allows and the padding guards against with its `Math.max`.
  const drawn = useFrameByFrame(Math.ceil(rows.length / rowsAFrame)) * rowsAFrame;
  // Compared with `null` because 0 is a valid selection, the first bucket.
  const chosen = selected === null ? undefined : buckets[selected];
  // The link to the medicines stands once, above this row. It is recognized by identity, so it
  // must come from the same `rows` that are drawn.
  const firstMedicine = rows.find(({ row }) => isMedicine(row))?.row;

  const step = (event: KeyboardEvent) => {
    if (event.key === 'Escape') setSelected(null);
    const direction = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    // With Alt or Meta the arrows are left to the browser, which may use them to go back and
    // forward.
    if (!direction || event.altKey || event.metaKey) return;
    // Keeps the arrow from scrolling as well.
    event.preventDefault();
    const last = buckets.length - 1;
    // Starts from the last bucket if none is selected. Of 30 buckets, the left arrow then selects
    // index 28, and the right arrow 29, as it can't go past the end.
    setSelected((index) => Math.min(last, Math.max(0, (index ?? last) + direction)));
  };

  return (
    <fieldset
      className={styles.grid}
      aria-label="Health trends; use left and right arrows to read a day"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys select one day after another.
      tabIndex={0}
      onKeyDown={step}
      onPointerLeave={() => setSelected(null)}
      onBlur={(event) => event.currentTarget.contains(event.relatedTarget) || setSelected(null)}
    >
      <p className={styles.chosen} aria-live="polite">
        {chosen && <span>{`${weekly ? 'Week of ' : ''}${formatDayLabel(chosen.date)}`}</span>}
      </p>
      {/* In an element of their own: adding a child to a fieldset lays out all the others again. */}
      <div style={{ paddingBottom: Math.max(0, rows.length - drawn) * usualRowHeight }}>
        {' '}
        {rows.slice(0, drawn).map(({ row, figure, change }) => (
          <Fragment key={row.id}>
            {row === firstMedicine && (
              <div className={styles.medicines}>
                <RowLink row={row} />
              </div>
            )}
            <div className={styles.row}>
              <div className={styles.side}>
                {isMedicine(row) ? (
                  <span className={styles.medicine} title={row.detail}>
                    {row.detail}
                  </span>
                ) : (
                  <RowLink row={row} />
                )}
                <TrendRowFigure
                  row={row}
                  figure={chosen ? trendFigure(row, chosen.days, now, true) : figure}
                  change={chosen ? null : change}
                  selected={chosen !== undefined}
                />
              </div>
              <div className={styles.plot}>
                <TrendRowChart row={row} plot={plot} wide={wide} now={now} onSelect={setSelected} />
                {selected !== null && (
                  <div
                    className={styles.line}
                    style={{ translate: `${bucketCenterX(plot, selected)}px` }}
                  />
                )}
              </div>
            </div>
          </Fragment>
        ))}
      </div>
      <div className={styles.foot} style={{ visibility: chosen && 'hidden' }}>
        {rows.some(({ change }) => change !== null) && <small>{comparisonLabel}</small>}
        <Axis plot={plot} labels={wide ? 8 : 4} today={today} />
      </div>
    </fieldset>
  );
}

const isMedicine = ({ kind }: TrendRow) => kind === 'medicine' || kind === 'needed';

/**
 * Kinds of rows and types of Health records differ in three names; medicines taken when needed
 * share the label of the others.
 */
function typeOf({ kind }: TrendRow): HealthType {
  if (kind === 'symptom') return 'episode';
  if (kind === 'heart') return 'heartRate';
  return kind === 'needed' ? 'medicine' : kind;
}

/**
 * The rows keep their identity while the selection changes, so the links don't render again.
 */
const RowLink = memo(function RowLink({ row }: { row: TrendRow }) {
  return (
    <Link to={row.href} className={styles.link}>
      <HealthTypeLabel type={typeOf(row)}>{row.name}</HealthTypeLabel>
      <ChevronRight size={14} aria-hidden="true" />
    </Link>
  );
});

/**
 * The first label starts at the left edge and the last day ends at the right one; those between
 * are centred on their buckets.
 */
const Axis = memo(function Axis({
  plot,
  labels,
  today,
}: {
  plot: Plot;
  labels: number;
  today: string;
}) {
  const { buckets, weekly, width } = plot;
  // Labels every so many buckets: 30 buckets with room for 8 labels give every fourth. Those
  // within half a step of the end are left out to make room for the last day, so here index 28 is
  // dropped and 24 is the last.
  const every = Math.max(1, Math.ceil(buckets.length / labels));
  // A weekly bucket's own date isn't its last day, so this looks inside it.
  const lastDay = buckets.at(-1)?.days.at(-1)?.date ?? today;
  return (
    <svg className={styles.axis} height={24} aria-hidden="true">
      {buckets.map(
        ({ date }, index) =>
          index % every === 0 &&
          index < buckets.length - every / 2 && (
            <text
              key={date}
              x={index && bucketCenterX(plot, index)}
              y={14}
              textAnchor={index ? 'middle' : 'start'}
            >
              {weekly ? dayAndMonth(date).slice(-3) : dayAndMonth(date)}
            </text>
          ),
      )}
      <text x={width} y={14} textAnchor="end">
        {lastDay === today ? 'today' : dayAndMonth(lastDay)}
      </text>
    </svg>
  );
});
