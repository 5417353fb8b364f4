import { memo, useState } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { lazyScreen, useIsHere } from '#/ui/page/lazyScreen.tsx';
import { OverPage } from '#/ui/page/OverPage.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { categoryPathLabel, type TimeCategoryIndex } from '../categories.ts';
import { FoldingRow } from '../FoldingRow.tsx';
import { formatTracked } from '../formats.ts';
import { type AppUsage, appDisplayName } from '../records.ts';
import styles from '../time.module.css';
import { TimeAppIcon } from './TimeAppIcon.tsx';
import usage from './usage.module.css';

const FileAppDialog = lazyScreen(async () => (await import('./FileAppDialog.tsx')).FileAppDialog);

/** The apps used in a week, the most used first. */
export function AppUsageList({
  apps,
  index,
  initialCount,
}: {
  apps: AppUsage[];
  index: TimeCategoryIndex;
  initialCount: number;
}) {
  const [expanded, setExpanded] = useState(false);
  const [filing, setFiling] = useState<AppUsage>();
  const closeFiling = () => setFiling(undefined);
  const { shown, end } = useGrowingList(apps.length, { step: 12 });
  const [first] = apps;
  if (!first) return <p className={styles.muted}>No apps recorded this week.</p>;
  return (
    <div>
      <ul className={styles.list} aria-label="Apps by time">
        {apps.slice(0, expanded ? shown : initialCount).map((app) => (
          <AppUsageRow
            key={app.app_id}
            app={app}
            index={index}
            longest={first.seconds}
            onFile={setFiling}
          />
        ))}
      </ul>
      {expanded && end}
      {apps.length > initialCount && (
        <Button
          className={usage.more}
          variant="ghost"
          size="sm"
          onClick={() => setExpanded(!expanded)}
        >
          {expanded ? 'Show fewer' : `Show all ${apps.length} apps`}
        </Button>
      )}
      {filing && (
        <OverPage onClose={closeFiling}>
          <FileAppDialog app={filing} index={index} onClose={closeFiling} />
        </OverPage>
      )}
    </div>
  );
}

interface AppUsageRowProps {
  app: AppUsage;
  index: TimeCategoryIndex;
  longest: number;
  onFile: (app: AppUsage) => void;
}

const AppUsageRow = memo(function AppUsageRow({ app, index, longest, onFile }: AppUsageRowProps) {
  const name = appDisplayName(app);
  const canFile = useIsHere(FileAppDialog);
  const path = app.category_id && categoryPathLabel(index, app.category_id);
  const head = (
    <>
      <TimeAppIcon app={app} />
      <span className={styles.text}>
        <span className={usage.line}>
          <span className={usage.name}>{name}</span> <span className={usage.path}>{path}</span>{' '}
          <span className={styles.figure}>{formatTracked(app.seconds)}</span>
        </span>
        <span
          className={usage.bar}
          style={{ width: `${(100 * app.seconds) / Math.max(1, longest)}%` }}
        />
      </span>
    </>
  );
  return (
    <FoldingRow head={head}>
      {app.titles.length > 0 && (
        <ul className={styles.list} aria-label={`${name} window titles`}>
          {app.titles.map(({ title, seconds }) => (
            <li key={title} className={styles.row}>
              <span className={styles.text}>{title}</span>
              <span className={styles.figure}>{formatTracked(seconds)}</span>
            </li>
          ))}
        </ul>
      )}
      <div className={styles.buttons}>
        {path && <span className={styles.muted}>Filed under {path}.</span>}
        {app.unsorted_seconds > 0 && (
          <Button variant="ghost" size="sm" disabled={!canFile} onClick={() => onFile(app)}>
            {path ? 'File the rest…' : 'File under a category…'}
          </Button>
        )}
      </div>
    </FoldingRow>
  );
});
