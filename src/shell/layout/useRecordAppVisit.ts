import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { useAppVisits } from '../home/appVisits.ts';
import { useRegistry } from '../registry.ts';

/** Records when the user opens an app: Home and its initial widgets are ordered by these visits. */
export function useRecordAppVisit(): void {
  const { appForPath } = useRegistry();
  const appId = appForPath(useLocation().pathname)?.id;
  const record = useAppVisits((visits) => visits.record);
  useEffect(() => {
    if (appId) record(appId);
  }, [appId, record]);
}
