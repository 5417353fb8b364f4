/*
 * Shows the latest roles on a widget card, with the number of pending ones as its figure. The
 * roles and the counts are two separate reads, and the card counts as loading until both have
 * answered and as failed when either couldn't be loaded at first.
 */
import type { AppEntry } from '#/ui/app/app.ts';
import { formatShortDateEnGb } from '#/ui/dates/dates.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetLink } from '#/ui/widgets/WidgetLink.tsx';
import { WidgetListRow } from '#/ui/widgets/WidgetListRow.tsx';
import { useWidgetRows } from '#/ui/widgets/widgetContext.ts';
import { useRecentRoles, useRoleCounts } from '../client.ts';
import { rolePath } from '../paths.ts';

/** The most recently saved roles. */
export function RecentPostingsWidget({ app }: { app: AppEntry }) {
  const recent = useRecentRoles();
  const counted = useRoleCounts();
  // The slice below cuts the list to this number, so a longer answer is fine. With no roles, the
  // card says so instead of showing an empty list.
  const rows = useWidgetRows(3);
  return (
    <WidgetCard
      app={app}
      figure={counted.data && `${counted.data.counts.pending} pending`}
      loading={recent.isPending || counted.isPending}
      failed={recent.isLoadingError || counted.isLoadingError}
      actions={<WidgetLink to="/jobs">Add a role</WidgetLink>}
    >
      {recent.data?.length ? (
        <div>
          {recent.data.slice(0, rows).map((job) => (
            <WidgetListRow
              key={job.uuid}
              to={rolePath(job.uuid)}
              name={job.title}
              detail={dotted(job.company_name, job.location)}
              end={
                <time dateTime={job.first_seen_on}>{formatShortDateEnGb(job.first_seen_on)}</time>
              }
            />
          ))}
        </div>
      ) : (
        <Text color="subtle" size="sm">
          No roles added yet.
        </Text>
      )}
    </WidgetCard>
  );
}
