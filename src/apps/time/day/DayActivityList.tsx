/*
 * Lists a day's entries and recorded sessions, and sums up the sessions that are too short for a
 * row of their own. The timeline is turned into items once, and these are split into short and
 * listed ones, of which a growing part is drawn. Editing and deleting are left to the parent
 * through callbacks, while the app being filed is state of the list, so one dialog serves all its
 * rows.
 */
import { useMemo, useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { useNow, useZone } from '#/ui/dates/useNow.ts';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { plural } from '#/ui/kit/plural.ts';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { categoryPathLabel, colorIndexOf, type TimeCategoryIndex } from '../categories.ts';
import { FoldingRow } from '../FoldingRow.tsx';
import { formatClock, formatTracked } from '../formats.ts';
import type { EntryBody, RecordedApp, TimeEntry, TimeTimeline } from '../records.ts';
import styles from '../time.module.css';
import { FileAppDialog } from '../usage/FileAppDialog.tsx';
import { AppSessionRow } from './AppSessionRow.tsx';
import day from './day.module.css';
import { type ActivityItem, type AppSession, activityItems } from './sessions.ts';

interface EntryProps {
  index: TimeCategoryIndex;
  onEdit: (entry: EntryBody | TimeEntry) => void;
  onDelete: (entry: TimeEntry) => void;
}

/**
 * A session of 119 seconds is short, one of 120 gets a row. Entries are never short, however
 * brief. The type guard lets the sum below read `seconds`, which is a field of sessions.
 */
const isShort = (item: ActivityItem): item is AppSession =>
  item.kind === 'session' && item.seconds < 120;

/** The day's entries, with the recorded sessions between them. */
export function DayActivityList({
  timeline,
  index,
  onEdit,
  onDelete,
}: EntryProps & { timeline: TimeTimeline }) {
  useZone();
  // Kept while the timeline is the same object, so that the sessions keep their identity and their
  // memoized rows can be skipped when only `filing` or the number of shown rows changes.
  const items = useMemo(() => activityItems(timeline), [timeline]);
  const [filing, setFiling] = useState<RecordedApp>();
  const short = items.filter(isShort);
  // The `boolean` annotation keeps TypeScript from inferring a type guard from `!isShort(item)`.
  // That would exclude sessions from the type altogether, although those of 120 seconds or more
  // are still in the list.
  const listed = items.filter((item): boolean => !isShort(item));
  // Counts the listed items only, since short ones have no row. The hook has to stay above the
  // early return, as React needs the same hooks in each render.
  const { shown, end } = useGrowingList(listed.length, { step: 8 });
  // Tests all items, not the listed ones: a day with nothing but short sessions still gets its
  // line with their total.
  if (!items.length) return <p className={styles.muted}>Nothing tracked on this day.</p>;
  return (
    <div className={styles.tight}>
      <ul className={classes(styles.list, styles.ruled)} aria-label="Activity">
        {listed
          .slice(0, shown)
          .map((item) =>
            item.kind === 'entry' ? (
              <TimeEntryRow
                key={item.entry.id}
                entry={item.entry}
                index={index}
                onEdit={onEdit}
                onDelete={onDelete}
              />
            ) : (
              <AppSessionRow
                key={item.start}
                session={item}
                desktop={timeline.desktop}
                index={index}
                onEdit={onEdit}
                onFile={setFiling}
              />
            ),
          )}
      </ul>
      {end}
      {short.length > 0 && (
        <p className={styles.muted}>
          Plus {plural(short.length, 'shorter moment')},{' '}
          {formatTracked(short.reduce((sum, { seconds }) => sum + seconds, 0))} in total.
        </p>
      )}
      {filing && <FileAppDialog app={filing} index={index} onClose={() => setFiling(undefined)} />}
    </div>
  );
}

/**
 * An entry without an end is a running timer: its range ends in "running" and its time is counted
 * up to `now`. Started 90 minutes ago, it gives 5,400,000 ms / 1000 = 5400 seconds.
 */
function TimeEntryRow({ entry, index, onEdit, onDelete }: EntryProps & { entry: TimeEntry }) {
  const { started_at, ended_at, note } = entry;
  const now = useNow(60_000, !ended_at);
  // Undefined if the index lacks the category, for example before the categories are loaded. The
  // row then falls back to the pen icon without a colour.
  const category = index.byId.get(entry.category_id);
  const path = categoryPathLabel(index, entry.category_id);
  const head = (
    <>
      <span className={day.range}>
        {formatClock(started_at)} – {ended_at ? formatClock(ended_at) : 'running'}
      </span>
      <span className={day.icons}>
        <AppIcon
          icon={category?.icon ?? 'icon:pen-line'}
          size="xs"
          color={category && colorIndexOf(category)}
        />
      </span>
      <span className={styles.text}>
        {path}
        {note && <span className={styles.small}>{note}</span>}
      </span>
      {entry.source === 'ai' && (
        <Badge variant="info" size="sm">
          AI
        </Badge>
      )}
      <span className={styles.figure}>
        {formatTracked(((ended_at ? Date.parse(ended_at) : now) - Date.parse(started_at)) / 1000)}
      </span>
    </>
  );
  // Inert while its id is an unsaved one, because changing and deleting address the entry on the
  // server by that id.
  return (
    <FoldingRow head={head} className={day.item} inert={isUnsaved(entry.id)}>
      <div className={styles.buttons}>
        <Button variant="ghost" size="sm" aria-label={`Edit ${path}`} onClick={() => onEdit(entry)}>
          Edit…
        </Button>
        <Button
          variant="ghost"
          size="sm"
          aria-label={`Delete ${path}`}
          onClick={() => onDelete(entry)}
        >
          Delete…
        </Button>
      </div>
    </FoldingRow>
  );
}
