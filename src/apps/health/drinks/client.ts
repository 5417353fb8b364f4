/*
 * Reads days of drinks and saves changes to drinks and to the Health settings. Saves are filed
 * under the url of the drinks of one kind on one day, and `drinksAsLeft` looks under the same url
 * to lay what is still on its way over the day that was read. That is how a press shows before the
 * server has answered. Senders and readers must therefore build that url with `drinksUrl` alike.
 */
import { change, create, recordSender } from '#/api/calls.ts';
import { type Edit, editTo, merged } from '#/api/merging.ts';
import { changeSender, listedIn } from '#/api/senders.ts';
import { type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import type { SavedForm } from '#/api/useSave.ts';
import { dayTimeToDate, toIsoDate } from '#/ui/dates/dates.ts';
import {
  changedEvent,
  dayPath,
  eventPath,
  getHealth,
  healthApiBase,
  healthDayQuery,
  healthSettingsQuery,
  healthUrl,
  healthUrlInZone,
  inZone,
  removeEvent,
  useHealthChanges,
  useHealthSave,
  useLastDay,
} from '../client.ts';
import type { Coffee, HealthDay, HealthSettings, WaterDrink } from '../records.ts';
import { useDayAndSettings } from '../useDayAndSettings.ts';
import { changeVersion } from '../versions.ts';
import { type DrinkKind, type NewDrink, unsavedDrink, withEvents } from './drinks.ts';

/** The drinks of one kind on a day. What is saved about them is sent in order. */
const drinksUrl = (kind: DrinkKind, date: string) => healthUrl(`${dayPath(date)}/${kind}`);

/**
 * `about` has to be the url that `drinksAsLeft` asks for, which is why the kind is taken from the
 * data itself. The start of a water drink comes in `besides`, worked out at the press; that of a
 * coffee is in `data`, as the user chose it.
 */
const addDrink = (date: string, data: Partial<NewDrink> & { type: DrinkKind }, besides?: object) =>
  listedIn(healthDayQuery(date), {
    ...create<WaterDrink | Coffee>({
      url: healthUrl('/events'),
      listed: { url: healthUrlInZone(dayPath(date)), part: 'events' },
      data,
      besides,
    }),
    about: drinksUrl(data.type, date),
  });

/** When a drink counts that is added to this day now. */
const timeOfDrink = (date: string) =>
  (date === toIsoDate() ? new Date() : dayTimeToDate(date, '23:59')).toISOString();

/** A day with the drinks as they were pressed, and the settings needed to show it. */
export const useDayOfDrinks = (date: string) => useDayAndSettings(useDrinks(date));

/** The same for a day that is chosen beside a chart. */
export const useChosenDayOfDrinks = (date: string) =>
  useDayAndSettings(useLastDay(useDrinks(date)));

const useDrinks = (date: string) => useAsLeft(healthDayQuery(date), drinksAsLeft, healthApiBase);

/**
 * Gives the day as it will be once everything under way has arrived: events being removed are left
 * out and drinks being added are put in.
 */
function drinksAsLeft(read: HealthDay, { everywhere, added, isRemoved, sent }: OnTheirWay) {
  const { date, events } = read;
  const coming = (['water', 'coffee'] as const).flatMap((kind) =>
    added<NewDrink>(drinksUrl(kind, date), events),
  );
  const left = events.filter(({ uuid }) => !isRemoved(healthUrl(eventPath(uuid))));
  const drinks = coming.map(({ id, values }) => unsavedDrink(id, values));
  // `withEvents` moves the totals by the difference. With 2000 ml read, a 250 ml glass being
  // removed and 500 ml being added, the day shows 2250 ml.
  const day = everywhere(withEvents(read, [...left, ...drinks]));
  const coffees = sent<Partial<Edit<CoffeeCount>>>(drinksUrl('coffee', date));
  // A count holds for the coffees before it, and removes the latest. Those added since come on top.
  const [counted, ...since] = coffees.slice(coffees.findLastIndex(({ to }) => to));
  // Without any count, `findLastIndex` gives -1 and `slice(-1)` leaves at most the last coffee
  // added, which has no `to`. The totals from `withEvents` then stand.
  if (!counted?.to) return day;
  // If a coffee is added, the count is set to 3 and two more are added, this gives 3 + 2 = 5: the
  // first is covered by the count.
  const coffee_count = counted.to.coffee_count + since.length;
  return { ...day, totals: { ...day.totals, coffee_count } };
}

/**
 * A drink added to today gets the present time, and one added to another day gets 23:59 of that
 * day.
 */
export function useWaterSaves(date: string) {
  const adding = useHealthSave(
    (amount_ml: number) =>
      addDrink(date, { type: 'water', details: { amount_ml } }, { started_at: timeOfDrink(date) }),
    { waitsForReads: false, ifFailed: 'Could not save a drink of water.' },
  );
  const removing = useHealthSave(removeEvent, { ifFailed: 'Could not remove a drink of water.' });
  return { adding, removing };
}

/**
 * What `countCoffees` sends and `drinksAsLeft` reads back from the sends under way, so both depend
 * on this shape.
 */
type CoffeeCount = Pick<HealthDay['totals'], 'coffee_count'>;

const countCoffees = recordSender(
  'health/coffee-count',
  ({ date, from }: Edit<Partial<CoffeeCount>> & { date: string }) => ({
    // Fetches the count afresh. If the caller had none on view and the server has 3, `from`
    // becomes 3 as well; a `from` of 0 is kept, since `??=` replaces only null and undefined.
    read: async (): Promise<CoffeeCount> => {
      const { coffee_count } = (await getHealth<HealthDay>(dayPath(date), inZone())).totals;
      // Who has seen no count before replaces any.
      from.coffee_count ??= coffee_count;
      return { coffee_count };
    },
    put: ({ coffee_count: count }) => ({
      url: drinksUrl('coffee', date),
      method: 'PUT',
      params: inZone(),
      data: { count, source: 'app' },
    }),
    setsFields: true,
  }),
  { aboutOf: ({ date }) => drinksUrl('coffee', date) },
);

/** `coffee_count` is the one on view. */
export const useSetCoffeeCount = (date: string, coffee_count?: number) =>
  useHealthSave(
    (count: number) => countCoffees({ date, from: { coffee_count }, to: { coffee_count: count } }),
    { ifFailed: 'Could not save your coffees.' },
  );

/**
 * `time` is a clock time on `date`, so a coffee can be added to a past day at its real hour.
 */
export const useAddCoffee = (date: string, form?: SavedForm) =>
  useHealthSave(
    (time: string) =>
      addDrink(date, {
        type: 'coffee',
        started_at: dayTimeToDate(date, time).toISOString(),
        details: { drink: 'Coffee' },
      }),
    { form, waitsForReads: false, ifFailed: 'Could not save a coffee.' },
  );

/**
 * The change is made from `from` and `to` alone; `uuid` serves to name the event it is about.
 */
const moveCoffee = changeSender(
  'health/move-coffee',
  ({ from, to }: { uuid: string; from: Coffee; to: { started_at: string } }, memory) =>
    changeVersion(changedEvent(from, to), memory),
  { aboutOf: ({ uuid }) => healthUrl(eventPath(uuid)) },
);

/** Moves a coffee to another time of its day. */
export const useMoveCoffee = (coffee: Coffee) =>
  useHealthSave(
    (time: string) => {
      const { uuid, started_at } = coffee;
      // Takes the date from the old start and only the time from the user: a coffee of 9 March
      // moved to 14:30 stays on 9 March.
      const to = { started_at: dayTimeToDate(toIsoDate(started_at), time).toISOString() };
      return moveCoffee({ uuid, from: coffee, to });
    },
    {
      scope: drinksUrl('coffee', toIsoDate(coffee.started_at)),
      ifFailed: 'Could not save the time of a coffee.',
    },
  );

/** Each edit is shown at once. */
export function useSettingsChanges(settings: HealthSettings) {
  const changes = useHealthChanges(
    settings,
    (edit: Edit<Partial<HealthSettings>>) =>
      change({ url: healthUrl('/settings'), method: 'PUT', ...edit }),
    {
      of: healthSettingsQuery().queryKey,
      // Lays the edit over the record as it now is, with `from` to compare against, so the edit
      // need not hold the whole settings.
      draw: (record, { from, to }) => merged(from, to, record),
      ifFailed: 'Could not save your Health settings.',
    },
  );
  const { shown, mutate } = changes;
  // `from` is taken from `shown`, which includes earlier edits, so a quick second edit starts
  // where the first one ended.
  return { ...changes, change: (to: Partial<HealthSettings>) => mutate(editTo(shown, to)) };
}
