/*
 * Reads the coming reminders of one symptom as a query, from the phone service where the platform
 * has one and otherwise from the server.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { serverPath } from '#/api/serverPath.ts';
import { userQuery } from '#/api/userQuery.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { ComingTreatment } from '#/platform/phoneServices.ts';
import { getHealth, healthQueryKeys, inZone } from '../../client.ts';
import type { FlareReminders } from '../../records.ts';

/** From the phone, which knows best what it will ring, or else from the server. */
export function useComingReminders(symptomUuid: string, settings: FlareReminders) {
  const { flarePhone } = usePlatform();
  const path = serverPath`/symptoms/${symptomUuid}/flare-reminders`;
  // Neither request sends `settings`. They are in the key so that changed settings count as
  // another query and the times are asked for again.
  const coming = userQuery(
    (user) => [...healthQueryKeys.all, user, 'flare-reminders', symptomUuid, settings],
    async ({ signal }) =>
      flarePhone
        ? (await flarePhone.comingUp({ symptomUuid })).treatments
        : getHealth<ComingTreatment[]>(path, inZone(), signal),
  );
  // While the query for new settings runs, the previous list stays in view instead of a loading
  // state.
  return useQuery({ ...coming, placeholderData: keepPreviousData });
}
