import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { useAppVisits } from '../home/appVisits.ts';
import { useRegistry } from '../registry.ts';

/** Notes when the user comes into another app: Home and its first widgets follow that order. */
export function useRecordAppVisit(): void {
  const { appForPath } = useRegistry();
  const appId = appForPath(useLocation().pathname)?.id;
  const record = useAppVisits((visits) => visits.record);
  useEffect(() => {
    if (appId) record(appId);
  }, [appId, record]);
}
