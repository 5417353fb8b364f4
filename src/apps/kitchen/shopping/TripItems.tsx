/*
 * Draws the items of a trip in three ways: with planned costs, as a list to tick off while
 * shopping, and as a plain record of what became of each item. The first two get rows that pair an
 * item with its stored version and a shared set of actions; each press or committed price goes out
 * through those actions and comes back as a new item prop. The third takes the trip itself and
 * changes nothing. Only the tick list keeps a note between events, to tell a press on the checkbox
 * from the price save it sets off.
 */
import { ListChecks, RotateCcw, SearchX, SkipForward, Trash2 } from 'lucide-react';
import { memo, type ReactNode, useMemo, useRef } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { MenuItem } from '#/ui/kit/Menu.tsx';
import { MoreMenu } from '#/ui/kit/MoreMenu.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { useAtRest } from '#/ui/page/rest.ts';
import rows from '#/ui/page/sectionList.module.css';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { amountOrNotSet, formatEuro } from '../amounts.ts';
import { useIngredients } from '../catalog/client.ts';
import { IngredientIcon } from '../ingredientIcons/IngredientIcon.tsx';
import { categoryLabel, compareNames } from '../records.ts';
import { EuroCostInput } from './EuroCostInput.tsx';
import {
  isTripItemDone,
  isTripItemPassedOver,
  type ShoppingTrip,
  type TripItem,
  tripItemStatusLabels,
} from './records.ts';
import styles from './TripItems.module.css';
import type { TripItemRowProps } from './useTripItemActions.ts';

export function PlannedTripItems({ items }: { items: TripItemRowProps[] }) {
  if (!items.length) return <NoItems />;
  return (
    <ul>
      {items.map((row) => (
        <PlannedRow key={row.item.id} {...row} />
      ))}
    </ul>
  );
}

/**
 * The row is spread into separate props so that memo compares item, stored and actions one by one.
 * Passing the row as a single prop would defeat it, as the row object is rebuilt whenever the rows
 * are. The list item is inert while its id counts as unsaved, so no action can be sent for it yet.
 */
const PlannedRow = memo(function PlannedRow(row: TripItemRowProps) {
  const { item, stored, actions } = row;
  return (
    <li className={classes(rows.sectionRow, styles.row)} inert={isUnsaved(item.id)}>
      <ItemName item={item}>{amountOrNotSet(item.quantity)}</ItemName>
      <EuroCostInput
        label={`Planned cost for ${item.ingredient_name}`}
        stored={stored.planned_cost}
        latest={item.planned_cost}
        onCommit={(price) => actions.setPlanned(item, price)}
      />
      <RowMenu {...row} />
    </li>
  );
});

/** Grouped by category, like in a shop. */
export function ShoppingTripItems({ items }: { items: TripItemRowProps[] }) {
  const { atRest, area } = useAtRest(useIngredients());
  // Maps an ingredient id to its category. Without data the map is empty, and an ingredient that
  // isn't in it gets the label for an undefined category.
  const categories = useMemo(
    () => new Map(atRest.data?.map(({ id, category }) => [id, category])),
    [atRest.data],
  );
  // This hook must stay above the early returns below, because React needs the same hooks in the
  // same order on each render.
  const { shown, end } = useGrowingList(items.length, { step: 10 });
  if (!items.length) return <NoItems />;
  // The user could tick the wrong row if rows moved when the categories load.
  if (!atRest.isFetched) return <LoadingLine className={styles.loading}>Loading list…</LoadingLine>;

  // Sorts before cutting, so that a larger limit only adds rows further down. With a limit of 10
  // and groups of 6 and 7 items, the first group is drawn whole and the second with 4 rows. The
  // sort is stable, so items keep their list order within a group, and it works on the mapped
  // copy, not on the prop.
  const drawn = items
    .map((row) => ({ row, group: categoryLabel(categories.get(row.item.ingredient_uuid)) }))
    .sort((one, other) => compareNames(one.group, other.group))
    .slice(0, shown);
  // A Set keeps the order of insertion, so the headings follow the sorted rows.
  return (
    <div ref={area}>
      {[...new Set(drawn.map(({ group }) => group))].map((label) => (
        <section key={label} aria-label={label}>
          <h3 className={styles.group}>{label}</h3>
          <ul>
            {drawn.map(
              ({ row, group }) => group === label && <ShopRow key={row.item.id} {...row} />,
            )}
          </ul>
        </section>
      ))}
      {end}
    </div>
  );
}

const ShopRow = memo(function ShopRow(row: TripItemRowProps) {
  const { item, stored, actions } = row;
  const name = item.ingredient_name;
  const isPassedOver = isTripItemPassedOver(item);
  const isBought = item.status === 'purchased';
  // What is unticked has no price.
  const known = isBought ? item : { ...item, actual_cost: null };
  // Pressing the checkbox first blurs the price field, which ticks the item. Don't untick it again.
  const wasOpenWhenPressed = useRef(false);
  // Say an open item's price field has focus and the user presses the checkbox. The press notes
  // that the item was open, the blur commits the price and marks it as bought, and the checkbox
  // then reports an untick. The note and isBought are now both true, so that untick is dropped. An
  // item that was already bought when pressed is put back as pending.
  const tick = (isTicked: boolean) => {
    const isTickedAlready = wasOpenWhenPressed.current && isBought;
    // Each note serves one change at most; if it stayed, a later, deliberate untick would be
    // dropped too.
    wasOpenWhenPressed.current = false;
    if (isTickedAlready) return;
    // An item that was put back may still carry its old price. Ticking it again sends that price
    // along with the status, and starts from known, where the price is null, so that it counts as
    // a change. Without a price, only the status is sent.
    const { actual_cost: price } = item;
    if (isTicked && price) actions.setPaid(known, price);
    else actions.setStatus(item, isTicked ? 'purchased' : 'pending');
  };
  return (
    <li
      className={classes(rows.sectionRow, styles.row, isTripItemDone(item) && styles.done)}
      inert={isUnsaved(item.id)}
      onPointerDownCapture={() => {
        // Set in the capture phase of the pointer press, which comes before the blur, so isBought
        // still has its value from before the price was committed.
        wasOpenWhenPressed.current = !isBought;
      }}
      onKeyDownCapture={() => {
        // With the keyboard, focus has left the price field before the checkbox is toggled, so
        // that toggle is meant. Clearing the note keeps an earlier press from swallowing it.
        wasOpenWhenPressed.current = false;
      }}
    >
      <Checkbox
        className={styles.tick}
        label={`Bought ${name}`}
        hideLabel
        checked={isBought}
        onChange={tick}
      />
      <ItemName item={item}>
        {amountOrNotSet(item.quantity)}
        {isPassedOver && <StatusBadge item={item} />}
      </ItemName>
      <EuroCostInput
        label={`Actual cost for ${name}`}
        placeholder={item.planned_cost}
        stored={stored.actual_cost}
        latest={known.actual_cost}
        onCommit={(price) => actions.setPaid(known, price)}
      />
      <RowMenu {...row}>
        {isPassedOver ? (
          <MenuItem
            icon={<RotateCcw size={16} />}
            onSelect={() => actions.setStatus(item, 'pending')}
          >
            Back on the list
          </MenuItem>
        ) : (
          <MenuItem
            icon={<SearchX size={16} />}
            onSelect={() => actions.setStatus(item, 'not_found')}
          >
            Not in the shop
          </MenuItem>
        )}
        <MenuItem
          icon={<SkipForward size={16} />}
          onSelect={() => actions.setStatus(item, 'skipped')}
        >
          Skip this time
        </MenuItem>
      </RowMenu>
    </li>
  );
});

/**
 * For a trip that has ended: there are no inputs, menus or actions. The quantity falls back to the
 * planned one if no bought amount is recorded, and a cost of zero is still shown, as only null
 * hides it.
 */
export function DoneTripItems({ trip }: { trip: ShoppingTrip }) {
  if (!trip.items.length) return <EmptyState icon={ListChecks} title="Nothing was on this list" />;
  return (
    <ul>
      {trip.items.map((item) => (
        <li key={item.id} className={classes(rows.sectionRow, styles.row)}>
          <ItemName item={item}>
            {amountOrNotSet(item.actual_quantity ?? item.quantity)}
            <StatusBadge item={item} />
          </ItemName>
          {item.actual_cost !== null && (
            <span className={rows.sectionAmount}>{formatEuro(item.actual_cost)}</span>
          )}
        </li>
      ))}
    </ul>
  );
}

function NoItems() {
  return (
    <EmptyState icon={ListChecks} title="Nothing on this list yet">
      Add items one by one, or add what a recipe needs.
    </EmptyState>
  );
}

function ItemName({ item, children }: { item: TripItem; children: ReactNode }) {
  return (
    <div className={styles.item}>
      <IngredientIcon name={item.ingredient_name} compact />
      <span className={classes(rows.sectionRowTitle, styles.name)}>{item.ingredient_name}</span>
      <span className={rows.sectionRowMeta}>{children}</span>
    </div>
  );
}

function StatusBadge({ item: { status } }: { item: TripItem }) {
  return (
    <Badge size="sm" variant={status === 'purchased' ? 'success' : 'muted'}>
      {tripItemStatusLabels[status] ?? status}
    </Badge>
  );
}

/** Its last action is always "Remove". */
function RowMenu({ item, actions, children }: TripItemRowProps & { children?: ReactNode }) {
  // The children go above the removal. Planned rows pass none, so their menu has that single
  // entry.
  return (
    <MoreMenu label={`More for ${item.ingredient_name}`}>
      {children}
      <MenuItem danger icon={<Trash2 size={16} />} onSelect={() => actions.remove(item)}>
        Remove from list
      </MenuItem>
    </MoreMenu>
  );
}
