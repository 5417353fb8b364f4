/*
 * Draws one shopping trip as a list row: a link to its page, a line of facts and a status badge.
 * The values come from the trip through helpers in records.ts, and the card keeps no state of its
 * own. Because of memo, a card renders again only when its trip is another object, so a changed
 * trip must be replaced, not mutated.
 */
import { memo } from 'react';
import { Link } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { Badge } from '#/ui/kit/Badge.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { ProgressBar } from '#/ui/kit/ProgressBar.tsx';
import { plural } from '#/ui/kit/plural.ts';
import rows from '#/ui/page/sectionList.module.css';
import { formatEuro } from '../amounts.ts';
import { formatShortDay } from '../days.ts';
import {
  isOpenTrip,
  type ShoppingTrip,
  type TripStatus,
  tripPage,
  tripPaidTotal,
  tripPlannedTotal,
  tripProgress,
  tripProgressText,
  tripShopLabel,
  tripStatusLabels,
} from './records.ts';
import styles from './TripCard.module.css';

export const TripCard = memo(function TripCard({ trip }: { trip: ShoppingTrip }) {
  const shop = tripShopLabel(trip);
  const { done, total } = tripProgress(trip);
  const isUnderWay = trip.status === 'in_progress';
  // The word beside the sum is chosen by the same test, so the two must change together. A sum of
  // 0 is not drawn: a planned trip without prices shows just its shop and item count.
  const sum = isOpenTrip(trip) ? tripPlannedTotal(trip) : tripPaidTotal(trip);
  return (
    <li className={classes(rows.sectionRow, styles.card)} inert={isUnsaved(trip.id)}>
      <div className={rows.sectionRowMain}>
        <Link
          to={tripPage(trip.id)}
          className={classes(rows.sectionRowTitle, rows.sectionRowLink, styles.link)}
        >
          {trip.name}
        </Link>
        <span className={rows.sectionRowMeta}>
          {shop && <span>{shop}</span>}
          <span>{isUnderWay ? tripProgressText(trip) : plural(total, 'item')}</span>
          {trip.completed_at && <span>{formatShortDay(trip.completed_at)}</span>}
          {sum > 0 && (
            <span>
              {formatEuro(sum)} {isOpenTrip(trip) ? 'planned' : 'paid'}
            </span>
          )}
        </span>
        {isUnderWay && total > 0 && (
          <ProgressBar
            className={styles.progress}
            label={`${trip.name} progress`}
            value={done}
            max={total}
          />
        )}
      </div>
      <TripStatusBadge status={trip.status} />
    </li>
  );
});

const variants = {
  planned: 'muted',
  in_progress: 'default',
  completed: 'success',
  cancelled: 'muted',
} as const;

/**
 * A status without a label is shown as its raw text instead of leaving the badge empty.
 */
export function TripStatusBadge({ status }: { status: TripStatus }) {
  return (
    <Badge variant={variants[status]} size="sm">
      {tripStatusLabels[status] ?? status}
    </Badge>
  );
}
