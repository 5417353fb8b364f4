/*
 * Explains why a day's heart chart is empty and offers a next step. Without `healthData` it points
 * to the phone app; with it, a query checks whether heart-rate access is granted, and the answer
 * picks the text and decides whether the Connect button shows.
 */
import { useQuery } from '@tanstack/react-query';
import { Link } from 'react-router';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import section from '../../ChartSection.module.css';
import { useWatchReader } from '../../watch/useWatchReader.ts';

export function NoHeartReadings() {
  const { healthData } = usePlatform();
  const { store, state } = useWatchReader();
  // No retries and no cache after unmounting: each visit checks afresh, since access can change
  // outside the app.
  const allowed = useQuery({
    queryKey: ['heart-rate-allowed'],
    // `Boolean` turns a missing answer into false, as a query may not resolve to undefined. The
    // button tests for exactly false, so it stays hidden while the check is pending.
    queryFn: async () => Boolean((await healthData?.granted())?.includes('heartRate')),
    enabled: healthData !== null,
    retry: false,
    gcTime: 0,
  });
  // The check runs again only after connecting has finished; asked earlier, it could still give
  // the old answer.
  const connect = async () => {
    await store.connect();
    await allowed.refetch();
  };
  const onPhone = allowed.data
    ? 'The watch may not have been worn, or readings have not arrived yet.'
    : 'Connect Health Connect to read your watch.';
  return (
    <div className={section.nothing}>
      <strong>No heart-rate readings for this day</strong>
      <p className={section.line}>
        {healthData ? onPhone : 'Connect your watch from the Ostrel app on your Android phone.'}
      </p>
      {allowed.data === false && (
        <Button size="sm" loading={state.pending} onClick={connect}>
          Connect
        </Button>
      )}
      {allowed.isError && (
        <ReadFailure>Could not check Health Connect. Try Watch settings.</ReadFailure>
      )}
      {state.error && <Notice tone="error">{state.error}</Notice>}
      <Link to="/profile/health">Watch settings</Link>
    </div>
  );
}
