/*
 * Shows one day, chosen by the `date` parameter of the address: its total, most used apps, and the
 * activity list with dialogs to add, change and delete entries. The timeline is what the page
 * needs, while the report adds the total and the apps. The list only reports which entry to edit
 * or delete; this page holds that choice as state and renders the matching dialog, which clears it
 * on closing.
 */
import { Plus } from 'lucide-react';
import { useState } from 'react';
import { Link, useSearchParams } from 'react-router';
import { mondayOf } from '#/ui/dates/calendar.ts';
import { addDays, isCalendarDay } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { PeriodNav } from '#/ui/page/PeriodNav.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useDeleteEntry, useTimeCategories, useTimeReport, useTimeTimeline } from '../client.ts';
import { formatLongDay, formatTracked } from '../formats.ts';
import { RecordingBannerSlot } from '../recording/RecordingProblemBanner.tsx';
import {
  type AppUsage,
  appDisplayName,
  type EntryBody,
  newestOf,
  type TimeEntry,
} from '../records.ts';
import { TimeConfirmDialog } from '../TimeConfirmDialog.tsx';
import { TimeLoaded } from '../TimeLoaded.tsx';
import styles from '../time.module.css';
import { RunningTimerBar } from '../timer/RunningTimerBar.tsx';
import { TimeAppIcon } from '../usage/TimeAppIcon.tsx';
import { DayActivityList } from './DayActivityList.tsx';
import own from './day.module.css';
import { newEntryFor } from './entryDraft.ts';
import { TimeEntryEditor } from './TimeEntryEditor.tsx';

/** The entries and recorded sessions of one day. */
export function TimeDayPage() {
  const asked = useSearchParams()[0].get('date') ?? '';
  const today = useToday();
  // A missing or invalid date falls back to today. Without a date in the address, the page
  // therefore moves on to the new day at midnight.
  const day = isCalendarDay(asked) ? asked : today;
  const dayReport = useTimeReport(day);
  // Undefined until the report is loaded, and also if its first fetch fails: the total and the
  // apps are then left out. Only `isRefetchError`, a failure with earlier data still held, counts
  // as an error of the page.
  const report = dayReport.data;
  const timeline = useTimeTimeline(day);
  // The page works without the report, but must not show an outdated one as if it were current.
  const read = {
    ...timeline,
    isError: timeline.isError || dayReport.isRefetchError,
    // Fetches both again, as either of them can have caused the error.
    refetch: () => Promise.all([timeline.refetch(), dayReport.refetch()]),
  };
  const { index } = useTimeCategories();
  // A body without an id opens the editor for a new entry, a record with an id for changing that
  // one.
  const [editing, setEditing] = useState<EntryBody | TimeEntry>();
  const [deleting, setDeleting] = useState<TimeEntry>();
  // Dialogs close when another day is opened, but not at midnight. The header isn't remounted, so that its
  // arrows keep the focus.
  const [lastAsked, setLastAsked] = useState(asked);
  // Setting state while rendering makes React render again before it goes on to the children, so
  // no dialog of the previous day is drawn. `lastAsked` has to be set too, or the condition would
  // stay true and loop. It compares the address and not `day`, which also changes at midnight.
  if (asked !== lastAsked) {
    setLastAsked(asked);
    setEditing(undefined);
    setDeleting(undefined);
  }
  return (
    <PageFrame>
      <PageHeader
        title={formatLongDay(day)}
        summary={report && `${formatTracked(report.total_seconds)} tracked`}
        actions={
          <>
            <Button variant="ghost" size="sm" onClick={() => setEditing(newEntryFor(day))}>
              <Plus size={16} />
              Log time
            </Button>
            <TimeDayNav day={day} today={today} />
          </>
        }
      />
      <RecordingBannerSlot />
      <RunningTimerBar />
      {report && report.apps.length > 0 && <MostUsedApps apps={report.apps} />}
      <TimeLoaded read={read} what="this day">
        {(data) => (
          <SectionCard title="Activity" label="Activity">
            <DayActivityList
              key={day}
              timeline={data}
              index={index}
              onEdit={setEditing}
              onDelete={setDeleting}
            />
          </SectionCard>
        )}
      </TimeLoaded>
      {editing && (
        <TimeEntryEditor
          start={newestOf(timeline.data?.entries, editing)}
          index={index}
          onClose={() => setEditing(undefined)}
        />
      )}
      {deleting && (
        <DeleteEntryDialog
          id={deleting.id}
          path={index.byId.get(deleting.category_id)?.path ?? 'this entry'}
          onClose={() => setDeleting(undefined)}
        />
      )}
    </PageFrame>
  );
}

/**
 * "Today" links without a date, so the page keeps following the clock, while the arrows fix a
 * date. For a Wednesday, "Week" opens the week of the Monday two days before.
 */
function TimeDayNav({ day, today }: Record<'day' | 'today', string>) {
  return (
    <>
      <PeriodNav
        label="Day"
        previous={{ label: 'Previous day', to: `/time/day?date=${addDays(day, -1)}` }}
        today={{ label: 'Today', to: '/time/day', isShown: day === today }}
        next={{ label: 'Next day', to: `/time/day?date=${addDays(day, 1)}` }}
      />
      <Button asChild variant="ghost" size="sm">
        <Link to={`/time?week=${mondayOf(day)}`}>Week</Link>
      </Button>
    </>
  );
}

/**
 * Takes the first five in the order of the report, without sorting them here.
 */
function MostUsedApps({ apps }: { apps: AppUsage[] }) {
  return (
    <ul className={own.apps} aria-label="Most used apps">
      {apps.slice(0, 5).map((app) => (
        <li key={app.app_id} className={styles.label}>
          <TimeAppIcon app={app} size="sm" />
          {appDisplayName(app)}
          <span className={styles.muted}>{formatTracked(app.seconds)}</span>
        </li>
      ))}
    </ul>
  );
}

/**
 * A component of its own, so that the deletion hook is mounted for one id and only while the
 * dialog is open. The deletion shares its scope with the other changes of entries, and so takes
 * its turn among them.
 */
function DeleteEntryDialog({
  id,
  path,
  onClose,
}: {
  id: string;
  /**
   * Wording for the question: the category's path, or "this entry" if the index lacks the
   * category.
   */
  path: string;
  onClose: () => void;
}) {
  return (
    <TimeConfirmDialog title="Delete entry" saving={useDeleteEntry(id)} onClose={onClose}>
      Delete {path}? This cannot be undone.
    </TimeConfirmDialog>
  );
}
