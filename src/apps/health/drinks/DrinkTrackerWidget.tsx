/*
 * Shows today's water or coffee as a widget. The two exported widgets only fix the kind; a shared
 * component reads the day with its settings and picks between a loading or failed card, a notice
 * that the tracker is off, and the drink card. The card is keyed by the date, so a new day mounts
 * it afresh with no state from the day before.
 */
import type { AppEntry } from '#/ui/app/app.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetLink } from '#/ui/widgets/WidgetLink.tsx';
import section from '../ChartSection.module.css';
import { CoffeeCard } from './CoffeeCard.tsx';
import { useDayOfDrinks } from './client.ts';
import styles from './drinks.module.css';
import type { DrinkKind } from './drinks.ts';
import { WaterCard } from './WaterCard.tsx';

export function WaterWidget({ app }: { app: AppEntry }) {
  return <DrinkTrackerWidget app={app} kind="water" />;
}

export function CoffeeWidget({ app }: { app: AppEntry }) {
  return <DrinkTrackerWidget app={app} kind="coffee" />;
}

function DrinkTrackerWidget({ app, kind }: { app: AppEntry; kind: DrinkKind }) {
  const today = useToday();
  const { data, isError } = useDayOfDrinks(today);
  // An error counts only while there is no data: a day already read stays on view when a later
  // read fails.
  if (!data) return <WidgetCard app={app} loading failed={isError} />;
  if (!data.settings.trackers[kind]) {
    return (
      <WidgetCard app={app} actions={<WidgetLink to="/profile/health">Choose trackers</WidgetLink>}>
        <p className={section.line}>{kind === 'water' ? 'Water' : 'Coffee'} tracking is off.</p>
      </WidgetCard>
    );
  }
  return (
    <WidgetCard app={app}>
      <div className={styles.inWidget}>
        {kind === 'water' ? (
          <WaterCard key={today} {...data} hideName />
        ) : (
          <CoffeeCard key={today} day={data.day} />
        )}
      </div>
    </WidgetCard>
  );
}
