/*
 * Lays out a tracker's page around one chosen day and the fourteen days up to today. The two are
 * read separately, so once the day is there, the chart can still be loading or fail while the
 * intake is usable. The caller's function turns the day and the settings into the parts shown.
 * Selecting a day in the chart sets the date in the address, which comes back as `date` and leads
 * to the next read.
 */
import type { ReactNode } from 'react';
import { addDays } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { useDateParam, useSetDateParam } from '#/ui/frame/dateParam.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import grid from '#/ui/page/pageGrid.module.css';
import section from '../ChartSection.module.css';
import { ChartSection } from '../ChartSection.tsx';
import { useHealthDays } from '../client.ts';
import { FadesWhileOld } from '../FadesWhileOld.tsx';
import { appCrumbs, HealthDayFrame } from '../HealthDayFrame.tsx';
import type { HealthDay, HealthSettings } from '../records.ts';
import { useChosenDayOfDrinks } from './client.ts';
import type { DrinkKind } from './drinks.ts';

/**
 * What a chart is drawn from. `selected` is the date in the address, not that of the loaded day,
 * so the mark moves at once while the intake may still show the day before.
 */
export interface FourteenDays {
  days: HealthDay[];
  selected: string;
  onSelect: (date: string) => void;
}

/**
 * `children` is a function called during the render, inside `Loaded`. It must not use hooks
 * itself; the components it returns may.
 */
export interface DrinkHistoryPageProps {
  kind: DrinkKind;
  title: string;
  children: (
    day: HealthDay,
    settings: HealthSettings,
  ) => {
    intake: ReactNode;
    heading: string;
    note: string;
    chart: (recent: FourteenDays) => ReactNode;
    settings: ReactNode;
  };
}

/** The page of one tracker: the day in the address, the last fourteen days, and its settings. */
export function DrinkHistoryPage({ kind, title, children: partsOf }: DrinkHistoryPageProps) {
  const today = useToday();
  const date = useDateParam();
  const setDate = useSetDateParam();
  // The chart stays, and keeps the focus, when another day is selected in it.
  const read = useChosenDayOfDrinks(date);
  // Counted with both ends, 13 days back gives fourteen: on 20 May the range is 7 to 20 May. It
  // follows today and not the chosen date, so an older chosen day has no row in the chart.
  const recent = useHealthDays(addDays(today, -13), today);
  return (
    <HealthDayFrame above={appCrumbs.water} kind={kind} title={title} date={date}>
      <Loaded read={read} loading="Loading tracker…" failed="Could not load this tracker." canRetry>
        {({ day, settings }) => {
          // Built from the day that was read, which may still be the previous one after `date` has
          // changed. The section's `key` is that day too, so its forms start afresh once the new
          // day arrives.
          const parts = partsOf(day, settings);
          return (
            <div className={section.columns}>
              <FadesWhileOld date={day.date}>
                <section
                  key={day.date}
                  className={grid.stack}
                  aria-label="Selected day’s intake"
                  // Until the selected day has loaded, a press would change the previous one.
                  inert={day.date !== date}
                  style={{ opacity: 1 }}
                >
                  {parts.intake}
                </section>
              </FadesWhileOld>
              <div className={section.column}>
                <ChartSection heading={parts.heading} note={parts.note}>
                  <Loaded
                    read={recent}
                    loading="Loading recent days…"
                    failed="Could not load recent days."
                  >
                    {({ days }) => parts.chart({ days, selected: date, onSelect: setDate })}
                  </Loaded>
                </ChartSection>
                {parts.settings}
              </div>
            </div>
          );
        }}
      </Loaded>
    </HealthDayFrame>
  );
}
