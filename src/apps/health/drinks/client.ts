import type { QueryClient } from '@tanstack/react-query';
import { change, create, setValues } from '#/api/calls.ts';
import { type Edit, editTo, merged } from '#/api/merging.ts';
import { changeSender, listedIn } from '#/api/senders.ts';
import { useOnTheirWay } from '#/api/useOnTheirWay.ts';
import type { SavedForm } from '#/api/useSave.ts';
import { dayTimeToDate, toIsoDate } from '#/ui/dates/dates.ts';
import {
  changedEvent,
  type DayOptions,
  dayPath,
  eventPath,
  healthDayQuery,
  healthSettingsQuery,
  healthUrl,
  healthUrlInZone,
  removeEvent,
  useHealthChanges,
  useHealthSave,
} from '../client.ts';
import type { Coffee, HealthDay, HealthSettings, WaterDrink } from '../records.ts';
import { useDayAndSettings } from '../useDayAndSettings.ts';
import { changeVersion } from '../versions.ts';
import { isDrink, type NewDrink, unsavedDrink, withDrinks, withoutDrinks } from './drinks.ts';

const events = healthUrl('/events');

const eventsOf = (date: string) => ({
  url: events,
  listed: { url: healthUrlInZone(dayPath(date)), part: 'events' },
});

/** A new drink is in its day as soon as the server has answered. */
function addingTo(date: string) {
  const { queryKey } = healthDayQuery(date);
  return {
    waitsForReads: false,
    store: (drink: WaterDrink | Coffee, _sent: unknown, cache: QueryClient) => {
      cache.setQueryData<HealthDay>(queryKey, (day) => day && withDrinks(day, [drink]));
    },
  };
}

/** When a drink counts that is added to this day now. */
const timeOfDrink = (date: string) =>
  (date === toIsoDate() ? new Date() : dayTimeToDate(date, '23:59')).toISOString();

/** A day with the drinks as they were pressed, and the settings needed to show it. */
export function useDayOfDrinks(viewed: string, options?: DayOptions) {
  const { data, ...read } = useDayAndSettings(viewed, options);
  const { added, isRemoved } = useOnTheirWay(events);
  const day = data && withoutDrinks(data.day, ({ uuid }) => isRemoved(healthUrl(eventPath(uuid))));
  const date = day?.date ?? viewed;
  const coming = added<NewDrink>(events, data?.day.events ?? [])
    .filter(({ values }) => isDrink(values) && toIsoDate(values.started_at) === date)
    .map(({ id, values }) => unsavedDrink(id, values));
  return { ...read, data: day && { ...data, day: withDrinks(day, coming) } };
}

export function useWaterSaves(date: string) {
  const adding = useHealthSave(
    (amount_ml: number) =>
      listedIn(
        healthDayQuery(date),
        create<WaterDrink>({
          ...eventsOf(date),
          data: { type: 'water', details: { amount_ml } },
          besides: { started_at: timeOfDrink(date) },
        }),
      ),
    { ...addingTo(date), ifFailed: 'Could not save a drink of water.' },
  );
  const removing = useHealthSave(removeEvent, { ifFailed: 'Could not remove a drink of water.' });
  return { adding, removing };
}

/** A count holds for the coffees before it, and removes the latest. */
const coffeesOf = (date: string) => `coffees of ${date}`;

export const useSetCoffeeCount = (date: string) =>
  useHealthSave(
    (count: number) =>
      setValues('PUT', healthUrlInZone(`${dayPath(date)}/coffee`), { count, source: 'app' }),
    { scope: coffeesOf(date), ifFailed: 'Could not save your coffees.' },
  );

export const useAddCoffee = (date: string, form?: SavedForm) =>
  useHealthSave(
    (time: string) =>
      listedIn(
        healthDayQuery(date),
        create<Coffee>({
          ...eventsOf(date),
          data: {
            type: 'coffee',
            started_at: dayTimeToDate(date, time).toISOString(),
            details: { drink: 'Coffee' },
          },
        }),
      ),
    {
      form,
      scope: coffeesOf(date),
      ...addingTo(date),
      ifFailed: 'Could not save a coffee.',
    },
  );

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
      const to = { started_at: dayTimeToDate(toIsoDate(started_at), time).toISOString() };
      return moveCoffee({ uuid, from: coffee, to });
    },
    {
      scope: coffeesOf(toIsoDate(coffee.started_at)),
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
      draw: (record, { from, to }) => merged(from, to, record),
      ifFailed: 'Could not save your Health settings.',
    },
  );
  const { shown, mutate } = changes;
  return { ...changes, change: (to: Partial<HealthSettings>) => mutate(editTo(shown, to)) };
}
