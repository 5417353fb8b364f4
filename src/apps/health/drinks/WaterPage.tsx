/*
 * Shows the water and coffee of the viewed day, each with bars for the seven days that end on it.
 * Two reads feed the page: the day with its settings, which the cards wait for, and the week,
 * which only fills the bars. The cards are therefore usable before the week arrives or if it
 * fails.
 */
import { Link } from 'react-router';
import { daysFrom } from '#/ui/dates/calendar.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { colorTokens } from '#/ui/theme/tokenReferences.ts';
import section from '../ChartSection.module.css';
import { useHealthDays } from '../client.ts';
import { DayValueBars } from '../DayValueBars.tsx';
import { litresText } from '../figures.ts';
import type { HealthDay, HealthSettings } from '../records.ts';
import { useViewedDay } from '../useViewedDay.ts';
import { CoffeeCard } from './CoffeeCard.tsx';
import { useDayOfDrinks } from './client.ts';
import styles from './drinks.module.css';
import { WaterCard } from './WaterCard.tsx';

export function WaterPage() {
  const date = useViewedDay();
  const read = useDayOfDrinks(date);
  // Six days back plus the day itself makes seven, the same span that `weekOf` draws.
  const week = useHealthDays(addDays(date, -6), date);
  return (
    <PageFrame instrument breadcrumbs={[{ label: 'Water', icon: 'health:water' }]}>
      <Loaded
        read={read}
        loading="Loading Water…"
        failed="Could not load Water. Try again."
        canRetry
      >
        {(loaded) => <DrinkCards key={date} {...loaded} days={week.data?.days ?? []} />}
      </Loaded>
      {week.isError && <ReadFailure>Could not load recent tracker days.</ReadFailure>}
    </PageFrame>
  );
}

interface DrinkCardsProps {
  day: HealthDay;
  settings: HealthSettings;
  /**
   * Empty until the week has been read, so a date may be absent from it.
   */
  days: readonly HealthDay[];
}

function DrinkCards({ day, settings, days }: DrinkCardsProps) {
  // The notice needs both trackers off; with one of them on, just that card is shown.
  if (!settings.trackers.water && !settings.trackers.coffee) {
    return (
      <div className={section.nothing}>
        <p className={section.line}>Water and coffee tracking is off.</p>
        <Link to="/profile/health">Choose trackers</Link>
      </div>
    );
  }
  // Builds the seven dates first and then looks up each one, so a day that was not read still has
  // its place, with null as value. For 9 March the dates run from 3 to 9 March. `day` is put
  // before `days` because `find` takes the first match: the viewed day then shows the drinks just
  // pressed, even where the week holds an older copy. A total of 0 stays 0 here.
  const weekOf = (total: 'water_ml' | 'coffee_count') =>
    daysFrom(addDays(day.date, -6), 7).map((date) => ({
      date,
      value: [day, ...days].find((one) => one.date === date)?.totals[total] ?? null,
    }));
  return (
    <div className={styles.cards}>
      {settings.trackers.water && (
        <WaterCard day={day} settings={settings} linked>
          <div className={styles.week}>
            <DayValueBars
              compact
              days={weekOf('water_ml')}
              label="Water over seven days"
              unit="L"
              format={litresText}
              reference={settings.water_goal_ml}
              referenceLabel="goal"
              colour={colorTokens.info}
            />
          </div>
        </WaterCard>
      )}
      {settings.trackers.coffee && (
        <CoffeeCard day={day} linked>
          <div className={styles.week}>
            <DayValueBars
              compact
              days={weekOf('coffee_count')}
              label="Coffee over seven days"
              unit="coffees"
              colour={colorTokens.warning}
            />
          </div>
        </CoffeeCard>
      )}
    </div>
  );
}
