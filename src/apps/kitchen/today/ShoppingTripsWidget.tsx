/*
 * Shows every trip with the status `in_progress`, each with a link and a progress bar, or a line
 * of text if there is none. Unlike the shopping card of the kitchen page, it leaves out open lists
 * that haven't been started, and it doesn't cap the number of rows.
 */
import type { AppEntry } from '#/ui/app/app.ts';
import { ProgressBar } from '#/ui/kit/ProgressBar.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetListRow } from '#/ui/widgets/WidgetListRow.tsx';
import { useTripsAsLeft } from '../shopping/client.ts';
import {
  type ShoppingTrip,
  tripPage,
  tripProgress,
  tripProgressText,
} from '../shopping/records.ts';
import styles from './today.module.css';

export function ShoppingTripsWidget({ app }: { app: AppEntry }) {
  // The default lets the filter run before there is data. The text for no trips is then rendered
  // too, so `loading` and `failed` have to tell the card that nothing is known yet.
  const { data = [], isPending, isLoadingError } = useTripsAsLeft();
  const underWay = data.filter((trip) => trip.status === 'in_progress');
  return (
    <WidgetCard app={app} loading={isPending} failed={isLoadingError}>
      {underWay.map((trip) => (
        <TripRow key={trip.id} trip={trip} />
      ))}
      {!underWay.length && (
        <Text size="sm" color="subtle">
          No shopping trip under way.
        </Text>
      )}
    </WidgetCard>
  );
}

function TripRow({ trip }: { trip: ShoppingTrip }) {
  const { done, total } = tripProgress(trip);
  return (
    <div className={styles.trip}>
      <WidgetListRow
        to={tripPage(trip.id)}
        name={trip.name}
        detail={trip.retailer_name}
        end={tripProgressText(trip)}
      />
      <ProgressBar label={`${trip.name} progress`} value={done} max={total} />
    </div>
  );
}
