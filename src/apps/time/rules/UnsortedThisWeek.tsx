/*
 * Lists the top unsorted items of this week's report, each with two ways to deal with it. Ignoring
 * saves a rule straight from the row, while filing passes the item to the parent through `onFile`.
 * Each row has its own save, so a failure appears beside the app it concerns.
 */
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useSaveRule, useThisWeekReport } from '../client.ts';
import { formatTracked } from '../formats.ts';
import type { UnsortedItem } from '../records.ts';
import { TimeLoaded } from '../TimeLoaded.tsx';
import styles from '../time.module.css';

interface UnsortedProps {
  onFile: (item: UnsortedItem) => void;
}

export function UnsortedThisWeek({ onFile }: UnsortedProps) {
  return (
    <TimeLoaded read={useThisWeekReport()} what="unsorted time">
      {({ unsorted_top }) => <UnsortedItems items={unsorted_top} onFile={onFile} />}
    </TimeLoaded>
  );
}

function UnsortedItems({ items, onFile }: UnsortedProps & { items: UnsortedItem[] }) {
  if (!items.length) return <p className={styles.muted}>Nothing unsorted this week.</p>;
  // The key joins app id and title, because one app may be listed under several titles.
  return (
    <ul className={classes(styles.list, styles.ruled)} aria-label="Unsorted">
      {items.map((item) => (
        <UnsortedRow key={`${item.app_id} ${item.title}`} item={item} onFile={onFile} />
      ))}
    </ul>
  );
}

function UnsortedRow({ item, onFile }: UnsortedProps & { item: UnsortedItem }) {
  const { app_id, app_name, title, seconds } = item;
  // Without an existing rule as the first argument, this adds a new one.
  const ignore = useSaveRule(undefined, {
    // An app may have several rows, but needs one rule.
    source: `ignore ${app_id}`,
    ifFailed: `Could not ignore ${app_id}.`,
  });
  // With `title_contains` null the rule covers the whole app, not just the title in this row. It
  // is passed as both `from` and `to`, as a new rule has no earlier version.
  const to = { app_id, title_contains: null, action: 'ignore', category_id: null } as const;
  // The small line repeats the app id only if a name is shown above it, and `filter(Boolean)`
  // drops missing parts along with their separators. An item with neither name nor title shows
  // just its duration there.
  return (
    <li className={classes(styles.row, styles.wraps)}>
      <span className={styles.text}>
        {app_name || app_id}
        <span className={styles.small}>
          {[app_name && app_id, title, formatTracked(seconds)].filter(Boolean).join(' · ')}
        </span>
        <SaveFailure saving={ignore}>Could not add the ignore rule.</SaveFailure>
      </span>
      <span className={styles.buttons}>
        <Button
          variant="ghost"
          size="sm"
          aria-label={`Ignore ${app_id}`}
          onClick={() => ignore.mutate({ from: to, to })}
        >
          Ignore
        </Button>
        <Button variant="secondary" size="sm" onClick={() => onFile(item)}>
          File under…
        </Button>
      </span>
    </li>
  );
}
