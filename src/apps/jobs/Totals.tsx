/*
 * Shows counts as cells below a bar of their proportions. `ShelfTotalsBar` turns totals by shelf
 * into counts, in the order of `interestLevels`, and `Totals` draws them. The selected shelf
 * belongs to the caller: a press only reports the shelf through `select`.
 */
import type { CompanyShelf } from '#/ui/app/reply.ts';
import { type BarSegment, SegmentMark, StackedBar } from '#/ui/charts/StackedBar.tsx';
import { classes } from '#/ui/kit/classes.ts';
import look from './jobs.module.css';
import { interestLevels, type ShelfTotals } from './records.ts';
import styles from './Totals.module.css';

interface ShelfTotalsBarProps {
  totals: ShelfTotals;
  selected?: CompanyShelf;
  /** If given, the cells are buttons. */
  select?: (shelf: CompanyShelf) => void;
}

export function ShelfTotalsBar({ totals, selected, select }: ShelfTotalsBarProps) {
  // Without `select`, the spread adds nothing, so `onPress` stays absent and `Totals` draws plain
  // cells instead of buttons.
  const counts = interestLevels.map(({ value, label, color }) => ({
    name: label,
    value: totals[value],
    color: `var(--color-${color})`,
    ...(select && { pressed: value === selected, onPress: () => select(value) }),
  }));
  return <Totals counts={counts} />;
}

interface Count extends Omit<BarSegment, 'color'> {
  /** Counts without a colour aren't part of the bar. */
  color?: string;
  /**
   * Has an effect only together with `onPress`, since plain cells ignore it.
   */
  pressed?: boolean;
  onPress?: () => void;
}

/** Five counts below a bar of their proportions. */
export function Totals({ counts }: { counts: Count[] }) {
  // Leaves out counts without a colour: of three counts with one uncoloured, the bar gets two
  // segments and the cells still show three.
  const segments = counts.flatMap(({ color, ...count }) => (color ? { ...count, color } : []));
  return (
    <div>
      <StackedBar segments={segments} className={styles.bar} />
      <div className={styles.cells}>
        {counts.map(({ name, value, color, pressed, onPress }) => {
          const content = (
            <>
              <span className={styles.count}>
                {color && <SegmentMark color={color} />}
                {value}
              </span>{' '}
              {name}
            </>
          );
          // Both branches use the name as key, so names must be unique within one list.
          return onPress ? (
            <button
              key={name}
              type="button"
              className={classes(look.pressable, styles.cell)}
              aria-pressed={pressed}
              onClick={onPress}
            >
              {content}
            </button>
          ) : (
            <div key={name} className={styles.cell}>
              {content}
            </div>
          );
        })}
      </div>
    </div>
  );
}
