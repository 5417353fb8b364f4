/*
 * Draws a column for each recent day and lets the user pick a day by its column. The period
 * chooses between two reads, health days for the short one and watch days for the long one, and
 * both are turned into the same Column shape, so the chart need not know which it got. drawColumns
 * places the bars, dots and lines as percentages of one shared scale. The picked date goes through
 * usePassingDate, which marks it at once and may change the page later.
 */
import { memo, useMemo, useState } from 'react';
import { SlotPicker } from '#/ui/charts/SlotPicker.tsx';
import { daysFrom } from '#/ui/dates/calendar.ts';
import { addDays, formatDayLabel } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { Select } from '#/ui/kit/Select.tsx';
import { useWideScreen } from '#/ui/kit/useWidth.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { ChartSection } from '../../ChartSection.tsx';
import { useHealthDays } from '../../client.ts';
import type { DayMeasures } from '../../records.ts';
import { useWatchDays } from '../../watch/client.ts';
import styles from './HeartHistory.module.css';
import { historyScale } from './heartDay.ts';
import { usePassingDate } from './usePassingDate.ts';

interface Column {
  date: string;
  /**
   * Null or undefined when the day has no figures; it still gets a column, with an empty mark.
   */
  rates: Pick<DayMeasures, `heart_rate_${'min' | 'avg' | 'max'}`> | null | undefined;
}

/** Each day's low, average and high up to today; selecting a day shows it on the page. */
export const HeartHistory = memo(function HeartHistory() {
  const today = useToday();
  const wide = useWideScreen();
  const [period, setPeriod] = useState<'14' | '90'>('14');
  const isLong = period === '90';
  // Today is included, so 13 days back spans fourteen days and 6 back spans seven. The period's
  // value is '14' for both.
  const recent = useHealthDays(addDays(today, wide ? -13 : -6), today);
  // Enabled only for the long period, so the 90 days aren't requested until someone chooses it.
  const months = useWatchDays(addDays(today, -89), today, { enabled: isLong });
  const columns = useMemo((): Column[] | undefined => {
    if (!isLong) return recent.data?.days.map(({ date, measures }) => ({ date, rates: measures }));
    if (!months.data) return undefined;
    const byDate = new Map(months.data.days.map((day) => [day.day, day]));
    // The calendar sets the columns, not the answer: a date missing from the read keeps its place
    // with undefined rates, so the columns stay evenly spaced in time.
    return daysFrom(addDays(today, -89), 90).map((date) => ({ date, rates: byDate.get(date) }));
  }, [isLong, today, recent.data, months.data]);
  // Has to follow the same choice as `columns`, or a failure of the read that isn't on show would
  // be reported.
  const { isError, refetch } = isLong ? months : recent;

  return (
    <ChartSection
      label="Recent heart readings"
      heading="Low to high"
      note="Dot is the average"
      end={
        <Select
          size="sm"
          aria-label="Heart history period"
          value={period}
          onChange={setPeriod}
          options={[
            { value: '14', label: wide ? 'Last fourteen days' : 'Last seven days' },
            { value: '90', label: 'Three months' },
          ]}
        />
      }
    >
      <Loaded
        read={{ data: columns, isError, refetch }}
        loading="Loading heart readings…"
        failed="Could not load recent heart readings."
      >
        {(columns) => <HeartHistoryChart columns={columns} />}
      </Loaded>
    </ChartSection>
  );
});

function HeartHistoryChart({ columns }: { columns: Column[] }) {
  const [selected, setDate] = usePassingDate();
  // Memoized because a drag changes `selected` many times, while the lines and slots depend on the
  // columns alone.
  const { lines, slots } = useMemo(() => drawColumns(columns), [columns]);
  return (
    <div className={styles.chart}>
      {lines}
      <SlotPicker
        label="Heart rate by day"
        className={styles.columns}
        slots={slots}
        selected={columns.findIndex(({ date }) => date === selected)}
        onSelect={(index) => setDate(columns[index]?.date ?? selected)}
      />
    </div>
  );
}

function drawColumns(columns: Column[]) {
  // The average lies between the low and the high, so it can't widen the scale and is left out.
  const values = columns.flatMap(({ rates }) => [rates?.heart_rate_min, rates?.heart_rate_max]);
  const { bottom, top, lines } = historyScale(values.filter((value) => value != null));
  // Turns a distance in beats into a share of the chart's height. On a scale from 40 to 140, a day
  // from 60 to 120 starts (140 - 120) / 100 = 20% from the top and is 60% high.
  const share = (beats: number) => `${(beats / (top - bottom)) * 100}%`;
  const slots = columns.map(({ date, rates }, index) => {
    const { heart_rate_min: min, heart_rate_avg: avg, heart_rate_max: max } = rates ?? {};
    const label = formatDayLabel(date);
    // Up to 14 columns each show the first character of their label. A longer history has no room
    // for that and marks only the first of each month, with the label's last three characters.
    const axis = columns.length <= 14 ? label[0] : date.endsWith('-01') && label.slice(-3);
    return {
      label: `${label}: ${avg == null ? 'no reading' : `low ${min}, average ${avg}, high ${max} bpm`}`,
      className: index === columns.length - 1 ? styles.today : undefined,
      content: (
        <>
          {min != null && avg != null && max != null ? (
            <>
              <span
                className={styles.range}
                style={{ top: share(top - max), height: share(max - min) }}
              />
              <span className={styles.average} style={{ top: share(top - avg) }} />
            </>
          ) : (
            <span className={styles.empty} />
          )}
          {axis && <span className={styles.axis} data-text={axis} />}
        </>
      ),
    };
  });
  return {
    slots,
    lines: lines.map((bpm) => (
      <div key={bpm} className={styles.line} style={{ top: share(top - bpm) }} aria-hidden="true">
        <span>{bpm}</span>
      </div>
    )),
  };
}
