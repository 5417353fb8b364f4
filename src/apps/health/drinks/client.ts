import { onlineManager } from '@tanstack/react-query';
import { useQuickChanges } from '#/api/quickChanges.ts';
import { dayTimeToDate, toIsoDate } from '#/ui/dates/dates.ts';
import {
  createHealthEvent,
  deleteHealthEvent,
  getHealth,
  healthQueryKeys,
  healthSettingsQuery,
  saveHealthSettings,
  setDayCount,
  updateHealthEvent,
  useHealthMutation,
  useHealthUserId,
} from '../client.ts';
import type { Coffee, HealthSettings } from '../records.ts';

export function useWaterWrites(date: string) {
  const scope = `health-water-${date}`;
  const adding = useHealthMutation(createHealthEvent, {
    scope,
    failedAfterLeaving: () => ({ message: 'Could not save a drink of water.' }),
  });
  const removing = useHealthMutation(deleteHealthEvent, {
    scope,
    failedAfterLeaving: () => ({ message: 'Could not remove a drink of water.' }),
  });
  // Its time is taken at the press: the write may wait for the network.
  const add = (amount_ml: number) => {
    const at = date === toIsoDate() ? new Date() : dayTimeToDate(date, '23:59');
    if (removing.isError) removing.reset();
    adding.mutate({ type: 'water', started_at: at.toISOString(), details: { amount_ml } });
  };
  const remove = (uuid: string) => {
    if (adding.isError) adding.reset();
    removing.mutate(uuid);
  };
  return {
    add,
    remove,
    isAdding: adding.isPending,
    isRemoving: removing.isPending,
    /** A write in its queue is paused too, but only for a moment. */
    waitsForNetwork: (adding.isPaused || removing.isPaused) && !onlineManager.isOnline(),
    error: adding.error ?? removing.error,
  };
}

export const useSetCoffeeCount = (date: string) =>
  useHealthMutation((count: number) => setDayCount(date, 'coffee', count), {
    scope: `health-amounts-${date}`,
    failedAfterLeaving: () => ({ message: 'Could not save your coffees.', key: `coffees-${date}` }),
  });

export const useAddCoffee = (date: string) =>
  useHealthMutation(
    (time: string) =>
      createHealthEvent({
        type: 'coffee',
        started_at: dayTimeToDate(date, time).toISOString(),
        details: { drink: 'Coffee' },
      }),
    { failedAfterLeaving: () => ({ message: 'Could not save a coffee.' }) },
  );

/** To another time of its own day. */
export const useMoveCoffee = (coffee: Coffee, onSaved: () => void) =>
  useHealthMutation(
    (time: string) =>
      updateHealthEvent(coffee.uuid, {
        expected_revision: coffee.revision,
        started_at: dayTimeToDate(toIsoDate(coffee.started_at), time).toISOString(),
      }),
    { onSaved, failedAfterLeaving: () => ({ message: 'Could not save the time of a coffee.' }) },
  );

/** Each edit is drawn at once, and builds on the one before it. */
export const useSettingsChanges = (settings: HealthSettings) =>
  useQuickChanges(settings, {
    key: healthSettingsQuery(useHealthUserId()).queryKey,
    whole: { read: () => getHealth<HealthSettings>('/settings'), put: saveHealthSettings },
    changes: healthQueryKeys.all,
    scope: 'health-settings',
    networkMode: 'online',
    failedAfterLeaving: 'Could not save your Health settings.',
  });
