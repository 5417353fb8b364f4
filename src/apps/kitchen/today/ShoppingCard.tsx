/*
 * Sums up shopping on the kitchen page: the month's budget above, up to three open lists below.
 * The two reads are independent, so a budget that can't be loaded gets its own message while the
 * lists still appear. Trips are filtered and sorted before they are cut to three, so the order
 * from `sortTrips` decides which ones are seen. `BudgetLine` and `OpenLists` draw what they are
 * handed, including their empty cases.
 */
import { Link } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { classes } from '#/ui/kit/classes.ts';
import { ProgressBar } from '#/ui/kit/ProgressBar.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { formatEuro, sumEuros } from '../amounts.ts';
import { monthNameOf } from '../days.ts';
import { useBudget, useTripsAsLeft } from '../shopping/client.ts';
import {
  budgetSummary,
  isOpenTrip,
  type MonthlyBudget,
  type ShoppingTrip,
  sortTrips,
  tripPage,
  tripProgressText,
} from '../shopping/records.ts';
import styles from './today.module.css';

export function ShoppingCard() {
  // After a failed refetch, `isError` and `data` can both be set: the message then stands above
  // the last budget that was read.
  const budget = useBudget();
  return (
    <SectionCard
      title="Shopping"
      label="Shopping"
      action={
        <Link to="/grocery/shopping" className={rows.sectionAction}>
          All lists
        </Link>
      }
    >
      {budget.isError && <ReadFailure>Could not load this month's budget.</ReadFailure>}
      <KeptRoom name="budget" isWaiting={!budget.data}>
        {budget.data && <BudgetLine monthly={budget.data} />}
      </KeptRoom>
      <Loaded
        read={useTripsAsLeft()}
        loading="Loading lists…"
        failed="Could not load shopping lists."
      >
        {(trips) => <OpenLists trips={sortTrips(trips.filter(isOpenTrip)).slice(0, 3)} />}
      </Loaded>
    </SectionCard>
  );
}

function BudgetLine({ monthly }: { monthly: MonthlyBudget }) {
  const month = monthNameOf(monthly.month);
  // A negative `left` means the budget is exceeded. With -12, the text shows the amount 12 and the
  // word "over", since the sign is dropped. The bar adds `planned` to `spent`, so it can be fuller
  // than the spending alone would make it.
  const { budget, spent, planned, left } = budgetSummary(monthly);
  // Returning here also keeps zero and negative budgets out of the bar's `max`.
  if (budget <= 0) return <p className={rows.sectionEmpty}>No budget set for {month}.</p>;
  return (
    <div className={classes(styles.budget, left < 0 && styles.over)}>
      <Text size="sm" color="subtle">
        <strong>{formatEuro(Math.abs(left))}</strong> {left < 0 ? 'over' : 'left'} of{' '}
        {formatEuro(budget)} for {month}
      </Text>
      <ProgressBar
        aria-hidden
        label="Budget used"
        value={sumEuros([spent, planned])}
        max={budget}
      />
    </div>
  );
}

/**
 * A trip whose id still counts as unsaved is listed but `inert`, so its link can't be clicked or
 * focused yet. Trips under way show their progress, others their number of items.
 */
function OpenLists({ trips }: { trips: ShoppingTrip[] }) {
  return trips.length ? (
    <ul className={styles.list}>
      {trips.map((trip) => (
        <li key={trip.id} inert={isUnsaved(trip.id)}>
          <Link
            to={tripPage(trip.id)}
            className={classes(rows.sectionRowTitle, rows.sectionRowLink)}
          >
            {trip.name}
          </Link>
          <span className={styles.aside}>
            {trip.status === 'in_progress'
              ? tripProgressText(trip)
              : plural(trip.items.length, 'item')}
          </span>
        </li>
      ))}
    </ul>
  ) : (
    <p className={rows.sectionEmpty}>
      No open list. <Link to="/grocery/shopping?new=1">Start one</Link>
    </p>
  );
}
