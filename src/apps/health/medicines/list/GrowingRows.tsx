import { type ReactNode, startTransition, useState } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import { ListEnd } from '#/ui/page/ListEnd.tsx';
import rows from '../rows.module.css';
import styles from './list.module.css';

export interface GrowingRowsProps<Entry> {
  of: readonly Entry[];
  children: (entry: Entry) => ReactNode;
}

// Smaller than that of `useGrowingList`: the page has a dozen lists, most of them off screen.
const step = 4;
const shortList = 10;
const rowHeight = 56;

/** A long list reserves the height of its rows, and renders a few more when the empty part is near. */
export function GrowingRows<Entry>({ of: entries, children }: GrowingRowsProps<Entry>) {
  const isLong = entries.length > shortList;
  const [shown, setShown] = useState(isLong ? 0 : shortList);
  const grow = () => startTransition(() => setShown(shown + step));
  return (
    <div>
      <ul className={classes(rows.list, isLong && styles.long)}>
        {entries.slice(0, shown).map(children)}
      </ul>
      {shown < entries.length && (
        <div className={styles.room} style={{ height: (entries.length - shown) * rowHeight }}>
          <ListEnd key={shown} within="50%" onNear={grow} />
        </div>
      )}
    </div>
  );
}
