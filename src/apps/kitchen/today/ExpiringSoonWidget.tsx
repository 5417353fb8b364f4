/*
 * Shows the food from `useUseSoonItems(3)` as widget rows, each ending in a short date or "No
 * date", plus links to scan or add food. Every row leads to the same stock view, not to its own
 * item. A failed read counts as a failure only while there is no data, so a refetch that fails
 * doesn't mark rows read earlier as failed.
 */
import type { AppEntry } from '#/ui/app/app.ts';
import { dayOfInstant, formatShortDateEnGb } from '#/ui/dates/dates.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetLink } from '#/ui/widgets/WidgetLink.tsx';
import { WidgetListRow } from '#/ui/widgets/WidgetListRow.tsx';
import { useWidgetRows } from '#/ui/widgets/widgetContext.ts';
import { useUseSoonItems } from '../stock/client.ts';

export function ExpiringSoonWidget({ app }: { app: AppEntry }) {
  const { data, isLoading, isError } = useUseSoonItems(3);
  // The 3 above is a number of days. Here the result is a number of rows, which ends the `slice`
  // below.
  const rows = useWidgetRows(3);
  return (
    <WidgetCard
      app={app}
      loading={isLoading}
      failed={isError && !data}
      actions={
        <>
          <WidgetLink to="/grocery/inventory/scan">Scan</WidgetLink>
          <WidgetLink to="/grocery/inventory?add=1">Add food</WidgetLink>
        </>
      }
    >
      {data?.slice(0, rows).map(({ kind, id, name, expiresAt }) => (
        <WidgetListRow
          key={`${kind} ${id}`}
          to="/grocery/inventory?view=soon"
          name={name}
          end={expiresAt ? formatShortDateEnGb(dayOfInstant(expiresAt)) : 'No date'}
        />
      ))}
      {!data?.length && (
        <Text size="sm" color="subtle">
          Nothing needs using up soon.
        </Text>
      )}
    </WidgetCard>
  );
}
