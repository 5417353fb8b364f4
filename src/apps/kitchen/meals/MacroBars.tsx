/*
 * Lists the macros with the amount eaten and, where a target exists, a meter and the target below
 * it. The caller supplies totals and goal, so the same list serves the day card, the nutrition
 * page and the home widget.
 */
import { classes } from '#/ui/kit/classes.ts';
import type { MacroTotals } from '../records.ts';
import styles from './MacroBars.module.css';
import { formatMacroAmount, macroFields, type NutritionGoal } from './records.ts';

export interface MacroBarsProps {
  totals: MacroTotals;
  /**
   * Null and undefined look the same here: amounts without meters.
   */
  goal: NutritionGoal | null | undefined;
  /** For a small card: four narrow columns. */
  compact?: boolean;
  /** The height of each meter in pixels. */
  barHeight?: number;
}

/** The eaten amount of each macro, compared to its target if it has one. */
export function MacroBars({ totals, goal, compact = false, barHeight = 6 }: MacroBarsProps) {
  return (
    <div className={styles.place}>
      <ul className={classes(styles.macros, compact && styles.compact)}>
        {macroFields.map(({ key, label, unit }) => {
          // Uses `??` so that a target of 0 still counts as a target and keeps its meter. A
          // missing goal and a goal without this macro both become null.
          const target = goal?.[key] ?? null;
          return (
            <li key={key} className={styles.macro}>
              <span className={styles.note}>{label}</span>
              <span className={styles.amount}>
                {formatMacroAmount(totals[key], unit)} <span className={styles.note}>{unit}</span>
              </span>
              {target !== null && (
                <>
                  <Meter label={label} amount={totals[key]} target={target} height={barHeight} />
                  <span className={styles.note}>
                    of {formatMacroAmount(target, unit)} {unit}
                  </span>
                </>
              )}
            </li>
          );
        })}
      </ul>
    </div>
  );
}

function Meter(props: { label: string; amount: number; target: number; height: number }) {
  const { label, amount, target, height } = props;
  // A target of 0 gives an empty bar instead of a division by zero. With 150 eaten of 100 the
  // share is 1.5: the bar stops at 100% width, gets the `over` style, and reports 100 so that the
  // value stays within its maximum. Exactly 100 of 100 is full but not over.
  const share = target > 0 ? amount / target : 0;
  return (
    // biome-ignore lint/a11y/useSemanticElements: the native meter can't have custom colours.
    <div
      role="meter"
      className={styles.track}
      style={{ height }}
      aria-label={`${label} against goal`}
      aria-valuemin={0}
      aria-valuemax={target}
      aria-valuenow={Math.min(amount, target)}
    >
      <div
        className={classes(styles.fill, share > 1 && styles.over)}
        style={{ width: `${Math.min(1, share) * 100}%` }}
      />
    </div>
  );
}
