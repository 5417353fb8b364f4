import { useQuickChanges } from '#/api/quickChanges.ts';
import { dayTimeToDate, toIsoDate } from '#/ui/dates/dates.ts';
import {
  createHealthEvent,
  deleteHealthEvent,
  healthQueryKeys,
  healthSettingsQuery,
  healthSettingsRecord,
  saveHealthSettings,
  setDayCount,
  updateHealthEvent,
  useHealthMutation,
  useHealthUserId,
} from '../client.ts';
import type { HealthSettings } from '../records.ts';
import { refusalText } from '../saveErrorText.ts';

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
    removing.mutate({ uuid });
  };
  return { add, remove, adding, removing };
}

export const useSetCoffeeCount = (date: string) =>
  useHealthMutation(setDayCount, {
    scope: `health-amounts-${date}`,
    failedAfterLeaving: () => ({ message: 'Could not save your coffees.', key: `coffees-${date}` }),
  });

export const useAddCoffee = () =>
  useHealthMutation(createHealthEvent, {
    failedAfterLeaving: () => ({ message: 'Could not save a coffee.' }),
  });

export const useMoveCoffee = (onSaved: () => void) =>
  useHealthMutation(updateHealthEvent, {
    onSaved,
    failedAfterLeaving: () => ({ message: 'Could not save the time of a coffee.' }),
  });

/** Each edit is drawn at once, and builds on the one before it. */
export const useSettingsChanges = (settings: HealthSettings) =>
  useQuickChanges(settings, {
    key: healthSettingsQuery(useHealthUserId()).queryKey,
    whole: healthSettingsRecord,
    kept: saveHealthSettings,
    changes: healthQueryKeys.all,
    scope: 'health-settings',
    failedAfterLeaving: 'Could not save your Health settings.',
    reasonOf: refusalText,
  });
