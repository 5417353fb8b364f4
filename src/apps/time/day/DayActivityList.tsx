import { memo, useMemo, useState } from 'react';
import { useNow } from '#/ui/dates/useNow.ts';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { plural } from '#/ui/kit/plural.ts';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { categoryPathLabel, colorIndexOf, type TimeCategoryIndex } from '../categories.ts';
import { FoldingRow } from '../FoldingRow.tsx';
import { formatClock, formatTracked } from '../formats.ts';
import { appDisplayName, type RecordedApp, type TimeEntry, type TimeTimeline } from '../records.ts';
import styles from '../time.module.css';
import { FileAppDialog } from '../usage/FileAppDialog.tsx';
import { TimeAppIcon } from '../usage/TimeAppIcon.tsx';
import day from './day.module.css';
import { entryToDraft, sessionToDraft } from './entryDraft.ts';
import { type ActivityItem, type AppSession, activityItems } from './sessions.ts';
import type { EntryEditing } from './TimeEntryEditor.tsx';

interface RowProps {
  index: TimeCategoryIndex;
  onEdit: (editing: EntryEditing) => void;
}
interface EntryProps extends RowProps {
  onDelete: (entry: TimeEntry) => void;
}

const isShort = (item: ActivityItem): item is AppSession =>
  item.kind === 'session' && item.seconds < 120;

/** Recorded sessions between the day's entries. */
export function DayActivityList({
  timeline,
  index,
  onEdit,
  onDelete,
}: EntryProps & { timeline: TimeTimeline }) {
  const items = useMemo(() => activityItems(timeline), [timeline]);
  const [filing, setFiling] = useState<RecordedApp>();
  const short = items.filter(isShort);
  const listed = items.filter((item): boolean => !isShort(item));
  const { shown, end } = useGrowingList(listed.length);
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

const AppSessionRow = memo(function AppSessionRow({
  session,
  index,
  onEdit,
  onFile,
}: RowProps & { session: AppSession; onFile: (app: RecordedApp) => void }) {
  const { apps } = session;
  const range = `${formatClock(session.start)} – ${formatClock(session.end)}`;
  const first = apps.slice(0, 3);
  const head = (
    <>
      <span className={day.range}>{range}</span>
      <span className={day.icons}>
        {first.map((app) => (
          <TimeAppIcon key={app.app_id} app={app} size="sm" />
        ))}
      </span>
      <span className={styles.text}>
        {first.map(appDisplayName).join(' · ')}
        {apps.length > 3 && ` +${apps.length - 3}`}
      </span>
      <span className={styles.figure}>{formatTracked(session.seconds)}</span>
    </>
  );
  return (
    <FoldingRow head={head} className={day.item}>
      <ul className={styles.list} aria-label={`Apps from ${range}`}>
        {apps.map((app) => (
          <li key={app.app_id} className={styles.row}>
            <TimeAppIcon app={app} size="sm" />
            <span className={styles.text}>
              {appDisplayName(app)}
              <span className={styles.small}>
                {app.title ?? (app.category_id && categoryPathLabel(index, app.category_id))}
              </span>
            </span>
            {!app.category_id && (
              <Button variant="ghost" size="sm" onClick={() => onFile(app)}>
                File…
              </Button>
            )}
            <span className={styles.figure}>{formatTracked(app.seconds)}</span>
          </li>
        ))}
      </ul>
      <div>
        <Button
          variant="secondary"
          size="sm"
          onClick={() => onEdit({ initial: sessionToDraft(session) })}
        >
          Log this time as an entry…
        </Button>
      </div>
    </FoldingRow>
  );
});

function TimeEntryRow({ entry, index, onEdit, onDelete }: EntryProps & { entry: TimeEntry }) {
  const { started_at, ended_at, note } = entry;
  const now = useNow(60_000, !ended_at);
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
  return (
    <FoldingRow head={head} className={day.item}>
      <div className={styles.buttons}>
        <Button
          variant="secondary"
          size="sm"
          aria-label={`Edit ${path}`}
          onClick={() => onEdit({ initial: entryToDraft(entry), entry })}
        >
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
