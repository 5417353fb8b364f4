/*
 * Draws one recorded session as a folding row, with its clock range, leading apps and tracked time
 * in the head and all of its apps below. Data only flows down from the props. Presses go back up
 * through `onEdit`, with an entry made from the session, and `onFile`, with an app that has no
 * category.
 */
import { memo, useMemo } from 'react';
import { useZone } from '#/ui/dates/useNow.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { categoryPathLabel, type TimeCategoryIndex } from '../categories.ts';
import { FoldingRow } from '../FoldingRow.tsx';
import { formatClock, formatTracked } from '../formats.ts';
import { appDisplayName, type DesktopSpan, type EntryBody, type RecordedApp } from '../records.ts';
import styles from '../time.module.css';
import { TimeAppIcon } from '../usage/TimeAppIcon.tsx';
import day from './day.module.css';
import { entryOfSession } from './entryDraft.ts';
import { type AppSession, topTitleByApp } from './sessions.ts';

interface AppSessionRowProps {
  session: AppSession;
  desktop: DesktopSpan[];
  index: TimeCategoryIndex;
  onEdit: (entry: EntryBody) => void;
  onFile: (app: RecordedApp) => void;
}

/**
 * `memo` compares props by identity, so the session, spans, index and both callbacks must stay the
 * same objects between renders for a row to be skipped.
 */
export const AppSessionRow = memo(function AppSessionRow(props: AppSessionRowProps) {
  // The result is unused: the call can matter only by redrawing the row, which `memo` would
  // otherwise skip while the props are the same.
  useZone();
  const { session, onEdit } = props;
  const { apps } = session;
  const range = `${formatClock(session.start)} – ${formatClock(session.end)}`;
  // The order is that of `session.apps`. With five apps the head names three and adds "+2"; with
  // three or fewer it adds nothing.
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
      <SessionApps {...props} range={range} />
      <div>
        <Button variant="ghost" size="sm" onClick={() => onEdit(entryOfSession(session))}>
          Log this time as an entry…
        </Button>
      </div>
    </FoldingRow>
  );
});

function SessionApps({
  session,
  desktop,
  index,
  range,
  onFile,
}: AppSessionRowProps & { range: string }) {
  // Searched for here and not in the row, so the work is done only once FoldingRow renders its
  // children. An app without a title shows its category's path instead, if it has one.
  const titles = useMemo(() => topTitleByApp(desktop, session), [desktop, session]);
  return (
    <ul className={styles.list} aria-label={`Apps from ${range}`}>
      {session.apps.map((app) => (
        <li key={app.app_id} className={styles.row}>
          <TimeAppIcon app={app} size="sm" />
          <span className={styles.text}>
            {appDisplayName(app)}
            <span className={styles.small}>
              {titles.get(app.app_id) ??
                (app.category_id && categoryPathLabel(index, app.category_id))}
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
  );
}
