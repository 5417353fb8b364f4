import { hashKey } from '@tanstack/react-query';
import { madeIn } from '#/api/lostAnswers.ts';
import { useQuickChanges } from '#/api/quickChanges.ts';
import { dayTimeToDate, toIsoDate } from '#/ui/dates/dates.ts';
import {
  createHealthEvent,
  deleteHealthEvent,
  healthDayQuery,
  healthQueryKeys,
  healthSettingsQuery,
  healthSettingsRecord,
  saveHealthSettings,
  setDayCount,
  updateHealthEvent,
  useHealthMutation,
} from '../client.ts';
import type { HealthDay, HealthEvent, HealthSettings, NewHealthEvent } from '../records.ts';
import { refusalText } from '../saveErrorText.ts';

export function useWaterWrites(date: string) {
  const scope = `health-water-${date}`;
  const adding = useHealthMutation(createHealthEvent, {
    scope,
    madeIn: useDrinksOf(date),
    failedAfterLeaving: () => ({ message: 'Could not save a drink of water.' }),
  });
  const removing = useHealthMutation(deleteHealthEvent, {
    scope,
    failedAfterLeaving: () => ({ message: 'Could not remove a drink of water.' }),
  });
  // The time is that of the press, since the write may wait for the network.
  const add = (amount_ml: number) => {
    const at = date === toIsoDate() ? new Date() : dayTimeToDate(date, '23:59');
    if (removing.isError) removing.reset();
    adding.mutate({ type: 'water', started_at: at.toISOString(), details: { amount_ml } });
  };
  const remove = (uuid: string) => {
    if (adding.isError) adding.reset();
    removing.mutate({ uuid });
  };
  return { add, remove, adding, removing };
}

/** Finds a drink that was saved although its answer was lost. */
const useDrinksOf = (date: string) =>
  madeIn(
    healthDayQuery(date),
    ({ events }: HealthDay, { type, details }: NewHealthEvent): HealthEvent[] =>
      events.filter(
        (event) => event.type === type && hashKey([event.details]) === hashKey([details]),
      ),
    ({ started_at: _now, ...drink }) => drink,
  );

export const useSetCoffeeCount = (date: string) =>
  useHealthMutation(setDayCount, {
    scope: `health-amounts-${date}`,
    failedAfterLeaving: () => ({ message: 'Could not save your coffees.', key: `coffees-${date}` }),
  });

export const useAddCoffee = (date: string) =>
  useHealthMutation(createHealthEvent, {
    madeIn: useDrinksOf(date),
    failedAfterLeaving: () => ({ message: 'Could not save a coffee.' }),
  });

export const useMoveCoffee = (onSaved: () => void) =>
  useHealthMutation(updateHealthEvent, {
    onSaved,
    failedAfterLeaving: () => ({ message: 'Could not save the time of a coffee.' }),
  });

/** Each edit is shown at once, and builds on the previous one. */
export const useSettingsChanges = (settings: HealthSettings) =>
  useQuickChanges(settings, {
    key: healthSettingsQuery().queryKey,
    whole: healthSettingsRecord,
    kept: saveHealthSettings,
    changes: healthQueryKeys.all,
    scope: 'health-settings',
    failedAfterLeaving: 'Could not save your Health settings.',
    reasonOf: refusalText,
  });
