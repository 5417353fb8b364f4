/*
 * Draws a month as a stacked bar with the figures for bought, planned and left below it. The bar
 * takes its segments in cents from monthFigures, while the Bought and Planned figures are
 * formatted from the month itself.
 */
import { SegmentMark, StackedBar } from '#/ui/charts/StackedBar.tsx';
import look from '../look.module.css';
import { formatPriceWhole } from '../prices.ts';
import { type ShoppingMonth, shoppingMonthName } from '../records.ts';
import styles from './MonthBar.module.css';
import { monthFigures } from './monthFigures.ts';

export function MonthBar({ month }: { month: ShoppingMonth }) {
  // With an amount of 100, 80 bought and 30 planned, the bar gets 8000, 2000 and 1000 over, with a
  // rest of 0. The Planned figure still says 30, and left is -10.
  const { bought, planned, over, rest, left } = monthFigures(month);
  // Null means that there is no remaining amount to show, so the figure stays empty. The minus
  // sign is written separately because the amount is formatted without its sign.
  const isOver = left !== null && left < 0;
  const colors = {
    bought: 'var(--color-secondary)',
    planned: 'var(--color-primary)',
    over: 'var(--color-danger)',
  };
  return (
    <div className={look.stack}>
      <StackedBar
        label={`${shoppingMonthName(month.month)}: bought, planned and left`}
        total={bought + planned + over + rest}
        segments={[
          { name: 'bought', value: bought, color: colors.bought },
          { name: 'planned', value: planned, color: colors.planned },
          { name: 'over', value: over, color: colors.over },
        ]}
      />
      <dl className={styles.figures}>
        <div>
          <dt>
            <SegmentMark color={colors.bought} />
            Bought
          </dt>
          <dd>{formatPriceWhole(month.bought)}</dd>
        </div>
        <div>
          <dt>
            <SegmentMark color={colors.planned} />
            Planned
          </dt>
          <dd>{formatPriceWhole(month.planned)}</dd>
        </div>
        <div>
          <dt>
            {over > 0 && <SegmentMark color={colors.over} />}
            Left
          </dt>
          <dd className={isOver ? styles.over : undefined}>
            {isOver && '-'}
            {left !== null && formatPriceWhole({ ...month.bought, amount: `${Math.abs(left)}` })}
          </dd>
        </div>
      </dl>
    </div>
  );
}
