import { StackedBar } from '#/ui/charts/StackedBar.tsx';
import look from '../look.module.css';
import { formatPriceWhole } from '../prices.ts';
import { type ShoppingMonth, shoppingMonthName } from '../records.ts';
import styles from './MonthBar.module.css';
import { monthFigures } from './monthFigures.ts';

export function MonthBar({ month }: { month: ShoppingMonth }) {
  const { bought, planned, over, rest, left } = monthFigures(month);
  const isOver = left !== null && left < 0;
  return (
    <div className={look.stack}>
      <StackedBar
        label={`${shoppingMonthName(month.month)}: bought, planned and left`}
        total={bought + planned + over + rest}
        segments={[
          { name: 'bought', value: bought, color: 'var(--color-secondary)' },
          { name: 'planned', value: planned, color: 'var(--color-primary)' },
          { name: 'over', value: over, color: 'var(--color-danger)' },
        ]}
      />
      <dl className={styles.figures}>
        <div>
          <dt>Bought</dt>
          <dd>{formatPriceWhole(month.bought)}</dd>
        </div>
        <div>
          <dt>Planned</dt>
          <dd>{formatPriceWhole(month.planned)}</dd>
        </div>
        <div>
          <dt>Left</dt>
          <dd className={isOver ? styles.over : undefined}>
            {isOver && '-'}
            {left !== null && formatPriceWhole({ ...month.bought, amount: `${Math.abs(left)}` })}
          </dd>
        </div>
      </dl>
    </div>
  );
}
