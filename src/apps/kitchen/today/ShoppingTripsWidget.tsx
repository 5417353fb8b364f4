import type { AppEntry } from '#/ui/app/app.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetListRow } from '#/ui/widgets/WidgetListRow.tsx';
import { useTrips } from '../shopping/client.ts';
import { tripPage, tripProgressText } from '../shopping/records.ts';

export function ShoppingTripsWidget({ app }: { app: AppEntry }) {
  const { data = [], isPending, isLoadingError } = useTrips();
  const underWay = data.filter((trip) => trip.status === 'in_progress');
  return (
    <WidgetCard app={app} loading={isPending} failed={isLoadingError}>
      {underWay.map((trip) => (
        <WidgetListRow
          key={trip.id}
          to={tripPage(trip.id)}
          name={trip.name}
          end={tripProgressText(trip)}
        />
      ))}
      {!underWay.length && (
        <Text size="sm" color="subtle">
          No shopping trip under way.
        </Text>
      )}
    </WidgetCard>
  );
}
