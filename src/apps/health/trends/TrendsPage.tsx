/*
 * Turns the period in the address into a request for trends and shows the answer as a grid.
 * Choosing a range or moving the period only writes to the search parameters; the next render
 * reads them back through `readTrendPeriod`, so the address stays the one source of the period.
 * The clock gives `now` and `today`, which bound how late a period can end. The grid also needs
 * the measured width of the header.
 */
import { MessageCircle } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { useSearchParams } from 'react-router';
import { ChatPromptLink } from '#/apps/chat/shared/ChatPromptLink.tsx';
import { daysBetween } from '#/ui/dates/calendar.ts';
import { addDays, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { useElementWidth, useWideScreen } from '#/ui/kit/useWidth.ts';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PeriodNav } from '#/ui/page/PeriodNav.tsx';
import { useFrameByFrame } from '#/ui/page/useFrameByFrame.ts';
import { appCrumbs } from '../HealthDayFrame.tsx';
import { useHealthTrends } from './client.ts';
import { periodText, readTrendPeriod, reportPrompt, trendRanges } from './period.ts';
import { TrendsGrid } from './TrendsGrid.tsx';
import styles from './TrendsPage.module.css';

const rangeChoices = trendRanges.map(({ id, label }) => ({ value: id, label }));

/** Everything that Health records, side by side over the period in the address. */
export function TrendsPage() {
  const now = useNow();
  const today = toIsoDate(now);
  const wide = useWideScreen();
  // Measured before the answer arrives, so that the charts are only rendered once.
  const [header, width] = useElementWidth();
  const [search, setSearch] = useSearchParams();
  // The range used while the address names none. It is state and not an address parameter, so the
  // default leaves the address as it is.
  const [fallback, setFallback] = useState('30');
  const period = readTrendPeriod(search, today, fallback);
  const { range, first, end } = period;
  // One request covers the period shown and the one before it; `TrendsGrid` splits the answer at
  // `first`.
  const read = useHealthTrends(period.previous, end);
  // New users start with 14 days. Set only once, since two cached answers may differ.
  const isNew = (read.data?.first_day ?? '') > addDays(today, -14);
  // Set while rendering, so React starts over with the new range before showing the old one. It
  // can't loop, as `fallback` is no longer '30' afterwards. A range in the address is left alone,
  // and without data or a first day `isNew` is false.
  if (isNew && fallback === '30' && !search.has('range')) setFallback('14');

  // Only the year is drawn in weeks; other ranges have a bucket for each day.
  const weekly = range.id === 'year';
  const span = range.label.toLowerCase();
  // Moves later stop at today: 30 days on from an end 10 days ago moves it by 10. Earlier moves
  // are negative, so the minimum leaves them whole.
  const moveEnd = (days: number) => {
    setSearch({ range: range.id, end: addDays(end, Math.min(days, daysBetween(end, today))) });
  };
  // Made once and placed either in the header or below the grid, depending on the screen's width.
  const report = (
    <Button asChild variant="ghost" size={wide ? 'sm' : 'md'} fullWidth={!wide}>
      <ChatPromptLink text={reportPrompt(first, end)} className={styles.report}>
        <MessageCircle size={16} aria-hidden="true" />
        Ask for a report on these {weekly ? '12 months' : span}
      </ChatPromptLink>
    </Button>
  );

  return (
    <PageFrame
      instrument
      breadcrumbs={[appCrumbs.health, { label: 'Trends', icon: 'health:trends' }]}
    >
      <div ref={header} className={styles.header}>
        <ChoiceButtons
          label="How far back"
          hideLabel
          className={styles.ranges}
          options={rangeChoices}
          value={range.id}
          onChange={(id) => setSearch({ range: id, end })}
        />
        <PeriodNav
          label="Period"
          className={styles.period}
          previous={{ label: 'Earlier range', onClick: () => moveEnd(-range.days) }}
          next={{
            label: 'Later range',
            onClick: () => moveEnd(range.days),
            disabled: end >= today,
          }}
        >
          {periodText(period, today)}
        </PeriodNav>
        {wide && report}
      </div>
      <Loaded
        read={read}
        loading="Loading trends…"
        failed="Could not load trends. Try again."
        canRetry
      >
        {(answer) =>
          answer.first_day === null ? (
            <Notice tone="info">No Health records yet.</Notice>
          ) : (
            <NextFrame key={`${range.id} ${end}`}>
              <TrendsGrid
                answer={answer}
                first={first}
                weekly={weekly}
                now={now}
                today={today}
                width={width}
                comparisonLabel={`↑ ↓ against the ${span} before`}
              />
            </NextFrame>
          )
        }
      </Loaded>
      {!wide && report}
    </PageFrame>
  );
}

/** Processing two years of days fills one frame; computing their figures needs another. */
function NextFrame({ children }: { children: ReactNode }) {
  // Waits for as long as no frame has been counted, so the grid's work doesn't share a frame with
  // the answer's. The page gives this component a key of range and end: another period mounts it
  // anew, which starts the wait again and also clears the grid's selection.
  return (
    <KeptRoom name="trends" isWaiting={useFrameByFrame(1) === 0}>
      {children}
    </KeptRoom>
  );
}
