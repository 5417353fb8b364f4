/*
 * Lists the next few dated issues on a widget card, then appointments to book if there is room,
 * with a link to the calendar. Two queries feed one list, and the card counts as loading while
 * either is pending.
 */
import type { AppEntry } from '#/ui/app/app.ts';
import { addDays, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetLink } from '#/ui/widgets/WidgetLink.tsx';
import { useWidgetRows } from '#/ui/widgets/widgetContext.ts';
import { useDatedIssues, useIssuesToBook } from '../client.ts';
import look from '../issues.module.css';
import { DatedEntryRow } from './DatedEntryRow.tsx';
import styles from './entries.module.css';

/** The dates of the coming year, followed by appointments that still need one. */
export function ComingUpWidget({ app }: { app: AppEntry }) {
  const today = toIsoDate(useNow());
  // 366 days reach the same date next year even across a 29 February.
  const dated = useDatedIssues(today, addDays(today, 366));
  const toBook = useIssuesToBook();
  const ahead = dated.data?.filter(({ state }) => state !== 'done' && state !== 'cancelled') ?? [];
  // Joined before the cut, so dated entries take the rows first: with three rows and two dates
  // ahead, one appointment to book is shown.
  const entries = [...ahead, ...(toBook.data ?? [])].slice(0, useWidgetRows(3));
  return (
    <WidgetCard
      app={app}
      loading={dated.isPending || toBook.isPending}
      failed={dated.isLoadingError || toBook.isLoadingError}
      actions={<WidgetLink to="/issues/calendar">Calendar</WidgetLink>}
    >
      <div className={styles.rows}>
        {entries.map((entry) => (
          <DatedEntryRow key={entry.id} entry={entry} />
        ))}
        {entries.length === 0 && <p className={look.muted}>Nothing coming up.</p>}
      </div>
    </WidgetCard>
  );
}
