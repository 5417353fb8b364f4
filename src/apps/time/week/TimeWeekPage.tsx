import { useState } from 'react';
import { Link, useSearchParams } from 'react-router';
import { mondayOf } from '#/ui/dates/calendar.ts';
import { addDays, isCalendarDay } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { AFrameLater } from '#/ui/page/AFrameLater.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { PeriodNav } from '#/ui/page/PeriodNav.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import type { TimeCategoryIndex } from '../categories.ts';
import { useTimeCategories, useWeekReport } from '../client.ts';
import { formatWeekRange } from '../formats.ts';
import { RecordingBannerSlot } from '../recording/RecordingProblemBanner.tsx';
import type { TimeReport } from '../records.ts';
import { TimeLoaded } from '../TimeLoaded.tsx';
import styles from '../time.module.css';
import { RunningTimerBar } from '../timer/RunningTimerBar.tsx';
import { StartTimerButton, StartTimerSection } from '../timer/StartTimer.tsx';
import { AppUsageList } from '../usage/AppUsageList.tsx';
import { AreaBreakdown } from './AreaBreakdown.tsx';
import { WeekDaysChart } from './WeekDaysChart.tsx';
import { groupByArea, weekSummaryText } from './week.ts';

/** How the time of a week was spent. */
export function TimeWeekPage() {
  const asked = useSearchParams()[0].get('week') ?? '';
  const thisMonday = mondayOf(useToday());
  const monday = isCalendarDay(asked) ? mondayOf(asked) : thisMonday;
  const [starting, setStarting] = useState(false);
  const read = useWeekReport(monday);
  const before = useWeekReport(addDays(monday, -7)).data;
  const { index } = useTimeCategories();
  return (
    <PageFrame>
      <PageHeader
        title={formatWeekRange(monday)}
        summary={read.data && weekSummaryText(read.data, before)}
        actions={
          <>
            <TimeWeekNav monday={monday} thisMonday={thisMonday} />
            {!starting && <StartTimerButton onPress={() => setStarting(true)} />}
          </>
        }
      />
      <RecordingBannerSlot />
      <RunningTimerBar />
      {starting && <StartTimerSection onDone={() => setStarting(false)} />}
      <TimeLoaded read={read} what="this week">
        {(report) => <WeekSections report={report} index={index} />}
      </TimeLoaded>
    </PageFrame>
  );
}

function WeekSections({ report, index }: { report: TimeReport; index: TimeCategoryIndex }) {
  const groups = groupByArea(report, index);
  return (
    <div className={styles.columns}>
      <div className={styles.stack}>
        <SectionCard title="Across the week" label="Across the week">
          <WeekDaysChart report={report} />
        </SectionCard>
        {groups.length > 0 && (
          <SectionCard
            title="By area"
            label="By area"
            action={
              <Button asChild variant="link" size="sm">
                <Link to="/time/rules">Rules</Link>
              </Button>
            }
          >
            <AreaBreakdown groups={groups} report={report} />
          </SectionCard>
        )}
      </div>
      <AFrameLater>
        <SectionCard title="Where it went" label="Where it went">
          <AppUsageList apps={report.apps} index={index} initialCount={5} />
        </SectionCard>
      </AFrameLater>
    </div>
  );
}

function TimeWeekNav({ monday, thisMonday }: Record<'monday' | 'thisMonday', string>) {
  return (
    <PeriodNav
      label="Week"
      previous={{ label: 'Previous week', to: `/time?week=${addDays(monday, -7)}` }}
      today={{ label: 'This week', to: '/time', isShown: monday === thisMonday }}
      next={{ label: 'Next week', to: `/time?week=${addDays(monday, 7)}` }}
    />
  );
}
