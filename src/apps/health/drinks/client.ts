import { change, create, setValues } from '#/api/calls.ts';
import { type Edit, editTo, merged } from '#/api/merging.ts';
import { changer } from '#/api/senders.ts';
import { dayTimeToDate, toIsoDate } from '#/ui/dates/dates.ts';
import {
  changedEvent,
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
import type { Coffee, HealthSettings } from '../records.ts';
import { changeVersion } from '../versions.ts';

const eventsOf = (date: string) => ({
  url: healthUrl('/events'),
  listed: { url: healthUrlInZone(dayPath(date)), part: 'events' },
});

export function useWaterSaves(date: string) {
  const adding = useHealthSave(
    (amount_ml: number) => {
      const at = date === toIsoDate() ? new Date() : dayTimeToDate(date, '23:59');
      return create({
        ...eventsOf(date),
        data: { type: 'water', details: { amount_ml } },
        besides: { started_at: at.toISOString() },
      });
    },
    {
      // The button can be pressed again as soon as the server has answered.
      waitsForReads: false,
      madeIn: healthDayQuery(date).queryKey,
      ifFailed: 'Could not save a drink of water.',
    },
  );
  const removing = useHealthSave(removeEvent, { ifFailed: 'Could not remove a drink of water.' });
  return { adding, removing };
}

/** A count holds for the coffees before it. */
const coffeesOf = (date: string) => `coffees of ${date}`;

export const useSetCoffeeCount = (date: string) =>
  useHealthSave(
    (count: number) =>
      setValues('PUT', healthUrlInZone(`${dayPath(date)}/coffee`), { count, source: 'app' }),
    { scope: coffeesOf(date), ifFailed: 'Could not save your coffees.' },
  );

export const useAddCoffee = (date: string) =>
  useHealthSave(
    (time: string) =>
      create({
        ...eventsOf(date),
        data: {
          type: 'coffee',
          started_at: dayTimeToDate(date, time).toISOString(),
          details: { drink: 'Coffee' },
        },
      }),
    {
      scope: coffeesOf(date),
      waitsForReads: false,
      madeIn: healthDayQuery(date).queryKey,
      ifFailed: 'Could not save a coffee.',
    },
  );

const moveCoffee = changer(
  'health/move-coffee',
  ({ from, to }: { uuid: string; from: Coffee; to: { started_at: string } }, memory) =>
    changeVersion(changedEvent(from, to), memory),
  { aboutOf: ({ uuid }) => healthUrl(eventPath(uuid)) },
);

/** Moves a coffee to another time of its day. */
export const useMoveCoffee = (coffee: Coffee, onSaved: () => void) =>
  useHealthSave(
    (time: string) => {
      const { uuid, started_at } = coffee;
      const to = { started_at: dayTimeToDate(toIsoDate(started_at), time).toISOString() };
      return moveCoffee({ uuid, from: coffee, to });
    },
    { onSaved, ifFailed: 'Could not save the time of a coffee.' },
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
