import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';
import { useSaveRule, useThisWeekReport } from '../client.ts';
import { formatTracked } from '../formats.ts';
import type { UnsortedItem } from '../records.ts';
import { TimeLoadState } from '../TimeLoadState.tsx';
import styles from '../time.module.css';

export function UnsortedThisWeek({ onFile }: { onFile: (item: UnsortedItem) => void }) {
  const report = useThisWeekReport();
  const ignore = useSaveRule();
  const items = report.data?.unsorted_top;
  if (!items) return <TimeLoadState read={report} what="unsorted time" />;
  if (!items.length) return <p className={styles.muted}>Nothing unsorted this week.</p>;
  return (
    <>
      <WriteFailure write={ignore}>Could not add the ignore rule.</WriteFailure>
      <ul className={classes(styles.list, styles.ruled)} aria-label="Unsorted">
        {items.map((item) => {
          const { app_id, app_name, title, seconds } = item;
          return (
            <li key={`${app_id} ${title}`} className={classes(styles.row, styles.wraps)}>
              <span className={styles.text}>
                {app_name || app_id}
                <span className={styles.small}>
                  {[app_name && app_id, title, formatTracked(seconds)].filter(Boolean).join(' · ')}
                </span>
              </span>
              <span className={styles.buttons}>
                <Button
                  variant="ghost"
                  size="sm"
                  aria-label={`Ignore ${app_id}`}
                  busy={ignore.isPending}
                  onClick={() =>
                    ignore.mutate({
                      app_id,
                      title_contains: null,
                      action: 'ignore',
                      category_id: null,
                    })
                  }
                >
                  Ignore
                </Button>
                <Button variant="secondary" size="sm" onClick={() => onFile(item)}>
                  File under…
                </Button>
              </span>
            </li>
          );
        })}
      </ul>
    </>
  );
}
