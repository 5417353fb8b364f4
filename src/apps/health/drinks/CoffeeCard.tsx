import { Coffee } from 'lucide-react';
import type { ReactNode } from 'react';
import { plural } from '#/ui/kit/plural.ts';
import { HealthCard } from '../HealthCard.tsx';
import { HealthSaveFailure } from '../HealthSaveFailure.tsx';
import type { HealthDay } from '../records.ts';
import { useSetCoffeeCount } from './client.ts';
import styles from './drinks.module.css';

export interface CoffeeCardProps {
  day: HealthDay;
  linked?: boolean;
  /** A chart. */
  children?: ReactNode;
}

/** A day's coffees as a row of cups. Pressing the last full one removes it, any other sets the count. */
export function CoffeeCard({ day, linked, children }: CoffeeCardProps) {
  const count = day.totals.coffee_count;
  const saving = useSetCoffeeCount(day.date, count);
  const cups = Array.from({ length: Math.max(4, count + 1) }, (_, index) => index + 1);
  return (
    <HealthCard
      kind="coffee"
      name="Coffee"
      href={linked ? `/water/coffee?date=${day.date}` : undefined}
      hideName={!linked}
    >
      <fieldset className={styles.vessels} aria-label="Coffees">
        {cups.map((cup) => {
          const next = cup === count ? cup - 1 : cup;
          return (
            <button
              // Once it is the last full one, it is for removing.
              key={`${cup} ${next}`}
              type="button"
              className={styles.cup}
              aria-label={plural(cup, 'coffee')}
              aria-pressed={cup <= count}
              onClick={() => saving.mutate(next)}
            >
              <Coffee size={24} strokeWidth={1.75} aria-hidden="true" />
            </button>
          );
        })}
      </fieldset>
      {children}
      <HealthSaveFailure saving={saving} />
    </HealthCard>
  );
}
