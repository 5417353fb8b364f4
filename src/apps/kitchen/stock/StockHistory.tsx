/*
 * Lists recorded stock changes in one card per day, with buttons that limit them to one kind. The
 * chosen kind is an argument of the read, so the list itself never filters by kind. A growing list
 * sets how many events are drawn, and that number sets how many of the loaded pages are turned
 * into events.
 */
import { History } from 'lucide-react';
import { memo, useMemo, useState } from 'react';
import { deviceDateText, toIsoDate } from '#/ui/dates/dates.ts';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { groupBy } from '#/ui/kit/groupBy.ts';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { formatLongDay } from '../days.ts';
import { shownNotes } from '../records.ts';
import { type IngredientNames, useIngredientNames } from '../useIngredientNames.ts';
import { useStockHistory } from './client.ts';
import { eventsOfText, type HistoryPages, pagesFor, textOfPages } from './historyPages.ts';
import { type StockEvent, type StockEventKind, stockEventText } from './records.ts';
import styles from './stock.module.css';
import { stockEventIcons } from './stockEventIcons.ts';

/**
 * `as const` keeps each value as a literal type, so the choice can go to `setKind` without a cast.
 * Apart from "all", the values are the kinds that the read accepts.
 */
const stockEventFilters = [
  { value: 'all', label: 'Everything' },
  { value: 'acquired', label: 'Added' },
  { value: 'consumed', label: 'Used' },
  { value: 'cooked', label: 'Cooked' },
  { value: 'discarded', label: 'Thrown away' },
  { value: 'moved', label: 'Moved' },
  { value: 'adjusted', label: 'Corrected' },
] as const;

export function StockHistory() {
  const [kind, setKind] = useState<StockEventKind | 'all'>('all');
  // "all" exists only in the buttons; the read gets undefined for it, which means no kind is asked
  // for.
  const read = useStockHistory(kind === 'all' ? undefined : kind);
  // Called here with an empty list until the history arrives, because a hook can't be called
  // inside the render function given to `Loaded`.
  const names = useIngredientNames(read.data?.ingredients ?? []);
  return (
    <>
      <ChoiceButtons
        label="Show"
        hideLabel
        options={stockEventFilters}
        value={kind}
        onChange={setKind}
      />
      <Loaded
        read={read}
        loading="Loading history…"
        failed="Could not load the history. Reload to try again."
      >
        {(history) =>
          history.count ? (
            <EventsByDay key={kind} history={history} names={names} />
          ) : (
            <SectionCard label="History">
              <EmptyState icon={History} title="No changes recorded">
                Adding, using, moving and throwing away food is recorded here.
              </EmptyState>
            </SectionCard>
          )
        }
      </Loaded>
    </>
  );
}

/**
 * The parent gives this a key of the chosen kind, so switching the filter mounts it anew and the
 * growing list starts from its first step.
 */
function EventsByDay({ history, names }: { history: HistoryPages; names: IngredientNames }) {
  const { shown, part, end } = useGrowingList(history.count);
  // Just the pages needed for the shown rows go through the text conversion, so the work grows
  // with the list and isn't done for everything loaded.
  const pages = pagesFor(shown);
  // Memoised by text, so that a refetch without changes doesn't re-render any row.
  const text = useMemo(() => textOfPages(history.pages.slice(0, pages)), [history, pages]);
  // Strings are compared by value, so equal text gives back the very same event objects, and that
  // identity is what lets the memoised rows skip rendering.
  const events = useMemo(() => eventsOfText(text), [text]);
  // The cut comes before the grouping, so the last day can be incomplete until the list grows.
  // With 30 events shown and a day that covers the 28th to the 35th, its card first holds three.
  const days = groupBy(events.slice(0, shown), ({ occurred_at }) => toIsoDate(occurred_at));

  return (
    <>
      {[...days].map(([day, ofDay]) => (
        <SectionCard
          key={day}
          title={formatLongDay(day)}
          titleId={`stock-${day}`}
          className={part}
          flush
        >
          <ul>
            {ofDay.map((event) => (
              <EventRow
                key={event.id}
                event={event}
                name={names.get(event.ingredient_id)?.name ?? 'an ingredient'}
              />
            ))}
          </ul>
        </SectionCard>
      ))}
      {end}
    </>
  );
}

/**
 * Takes the name as a string rather than the whole map of names, so when names are loaded again
 * only rows whose own name changed are redrawn.
 */
const EventRow = memo(function EventRow({ event, name }: { event: StockEvent; name: string }) {
  // An activity type without an icon of its own gets the general history icon.
  const Icon = stockEventIcons[event.activity_type] ?? History;
  const notes = shownNotes(event.notes);
  return (
    <li className={rows.sectionRow}>
      <Icon className={styles.eventIcon} size={16} aria-hidden="true" />
      <div className={rows.sectionRowMain}>
        {stockEventText(event, name)}
        {notes && <span className={rows.sectionRowMeta}>{notes}</span>}
      </div>
      <time className={styles.figure} dateTime={event.occurred_at}>
        {deviceDateText(event.occurred_at, { hour: '2-digit', minute: '2-digit' })}
      </time>
    </li>
  );
});
