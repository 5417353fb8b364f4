/*
 * Draws the main stock view: a search box, a place filter, the cooked dishes and then the batches
 * under their places. `StockList` joins two separate reads and decides between waiting, failure,
 * empty stock and the list. `FilteredStock` owns the filter state and passes on only what matches,
 * and `StockByPlace` limits how many batches are drawn. `dialogs` and `onAdd` travel through
 * unchanged, as the dialogs themselves are rendered by the owner of this view.
 */
import { Refrigerator, SearchX } from 'lucide-react';
import { useDeferredValue, useMemo, useState } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { SearchBox } from '#/ui/kit/SearchBox.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { containsSearch, type StoragePlace, storagePlaces } from '../records.ts';
import { CookedFoodRow } from './CookedFoodRow.tsx';
import { usePreparedFoods, useStockAsLeft } from './client.ts';
import { isInStock, type PreparedFood, type StockBatch, sortBatches } from './records.ts';
import { StockBatchRow } from './StockBatchRow.tsx';
import styles from './stock.module.css';
import type { StockDialogs } from './useStockDialogs.tsx';

export interface StockListProps {
  dialogs: StockDialogs;
  onAdd: (what: 'food' | 'cooked') => void;
}

/**
 * Used for both waiting states, so the text stays the same when the batches arrive before the
 * cooked food.
 */
const loading = 'Loading your stock…';

/** All stock by place, starting with cooked food. */
export function StockList({ dialogs, onAdd }: StockListProps) {
  // Read apart from the batches so that a failure here doesn't hide them. `isFetched` also becomes
  // true after a failed read, so the wait ends and the failure text appears above whatever batches
  // there are.
  const foods = usePreparedFoods();
  // Undefined means the dishes aren't known, which differs from an empty array. With no batches
  // and a failed read of the dishes, only the failure is shown, not the claim that no food is
  // recorded.
  const dishes = foods.data?.filter(isInStock);
  return (
    <Loaded
      read={useStockAsLeft()}
      loading={loading}
      failed="Could not load your stock. Reload to try again."
    >
      {(batches) =>
        !foods.isFetched ? (
          <LoadingLine>{loading}</LoadingLine>
        ) : (
          <>
            {foods.isError && (
              <ReadFailure>Could not load your cooked food. Reload to try again.</ReadFailure>
            )}
            {batches.length || dishes?.length ? (
              <FilteredStock
                batches={batches}
                dishes={dishes ?? []}
                dialogs={dialogs}
                onAdd={onAdd}
              />
            ) : (
              dishes && <NoStock onAdd={onAdd} />
            )}
          </>
        )
      }
    </Loaded>
  );
}

function NoStock({ onAdd }: Pick<StockListProps, 'onAdd'>) {
  return (
    <SectionCard label="Stock">
      <EmptyState
        icon={Refrigerator}
        title="No food recorded yet"
        action={
          <>
            <Button onClick={() => onAdd('food')}>Add food</Button>
            <Button variant="ghost" onClick={() => onAdd('cooked')}>
              Add cooked food
            </Button>
          </>
        }
      >
        Add what you have at home, or scan a receipt after shopping. Completed shopping lists add
        their food here too.
      </EmptyState>
    </SectionCard>
  );
}

/**
 * Shared by two steps: `FilteredStock` gets the full lists, `StockByPlace` the ones that passed
 * the filter.
 */
interface StockProps extends StockListProps {
  batches: StockBatch[];
  dishes: PreparedFood[];
}

function FilteredStock({ batches, dishes, ...actions }: StockProps) {
  const [typed, setTyped] = useState('');
  const [place, setPlace] = useState<StoragePlace | 'all'>('all');
  // The box shows `typed` at once, while the rows follow this deferred copy, so a long list
  // doesn't hold up typing. Matching and the filter text below both use the deferred copy and so
  // change together.
  const search = useDeferredValue(typed);
  // Sorted once per list of batches rather than on every keystroke. Filtering afterwards keeps
  // this order.
  const sorted = useMemo(() => sortBatches(batches), [batches]);
  // Includes the chosen place even when nothing is kept there any more. If the freezer is chosen
  // and its last food is used up while the fridge still has some, both places stay in the list and
  // the select remains visible. Without this, one place would be left, the select would vanish,
  // and the user couldn't leave the empty filter.
  const inUse = new Set([place, ...[...batches, ...dishes].map((food) => food.location)]);
  // Filters the fixed list of places instead of reading the set, so the options keep their order
  // whatever order the food comes in.
  const places = storagePlaces.filter(({ value }) => inUse.has(value));
  const matches = (name: string, location: StoragePlace) =>
    (place === 'all' || place === location) && containsSearch(name, search);

  return (
    <>
      <div className={styles.filters}>
        <SearchBox
          label="Search stock by name"
          placeholder="Search stock"
          value={typed}
          onChange={setTyped}
        />
        {places.length > 1 && (
          <div className={styles.place}>
            <Select
              aria-label="Kept in"
              options={[{ value: 'all', label: 'Everywhere' }, ...places]}
              value={place}
              onChange={setPlace}
            />
          </div>
        )}
      </div>
      <StockByPlace
        {...actions}
        filter={`${place} ${search}`}
        batches={sorted.filter((batch) => matches(batch.ingredient_name, batch.location))}
        dishes={dishes.filter((dish) => matches(dish.name, dish.location))}
      />
    </>
  );
}

function StockByPlace({
  batches,
  dishes,
  filter,
  dialogs,
  onAdd,
}: StockProps & { filter: string }) {
  // Counts batches only; matching dishes are all drawn. `of` identifies the filtered list by place
  // and search text, such as "fridge milk".
  const { shown, end } = useGrowingList(batches.length, { of: filter, step: 10 });
  // `kept` holds all matching batches of a place, drawn or not, and its length is the figure in
  // the heading of the section.
  const sections = storagePlaces.map((place) => ({
    ...place,
    kept: batches.filter((batch) => batch.location === place.value),
  }));
  // Flattened in the order of the sections before the cut, so the list fills up from top to
  // bottom. With 8 batches in the first place, 6 in the second and 10 shown, the first draws all 8
  // and the second draws 2 under a heading that says 6.
  const drawn = sections.flatMap(({ kept }) => kept).slice(0, shown);
  // Placed in the heading of the cooked food card, or below the list when there are no dishes and
  // so no such card.
  const addCooked = (label: string) => (
    <button type="button" className={forms.linkButton} onClick={() => onAdd('cooked')}>
      {label}
    </button>
  );

  // Reached only through the filter: stock that is really empty is caught earlier by `StockList`,
  // which then offers to add food instead.
  if (!batches.length && !dishes.length) {
    return (
      <SectionCard label="Stock">
        <EmptyState icon={SearchX} title="Nothing matches">
          Try another name or place.
        </EmptyState>
      </SectionCard>
    );
  }
  return (
    <>
      {dishes.length > 0 && (
        <SectionCard
          title="Cooked food"
          label="Cooked food"
          flush
          action={addCooked('Add cooked food')}
        >
          <ul>
            {dishes.map((food) => (
              <CookedFoodRow key={food.id} food={food} dialogs={dialogs} />
            ))}
          </ul>
        </SectionCard>
      )}
      {sections.map(({ value, label, kept }) => {
        // Empty for a place whose batches all lie beyond the cut, in which case its card is left
        // out until the list grows that far.
        const here = drawn.filter((batch) => batch.location === value);
        return (
          here.length > 0 && (
            <SectionCard
              key={value}
              title={label}
              label={label}
              flush
              action={<span className={styles.figure}>{kept.length}</span>}
            >
              <ul>
                {here.map((batch) => (
                  <StockBatchRow key={batch.id} batch={batch} dialogs={dialogs} />
                ))}
              </ul>
            </SectionCard>
          )
        );
      })}
      {end}
      {!dishes.length && addCooked('Have leftovers or a dish you cooked? Add cooked food')}
    </>
  );
}
