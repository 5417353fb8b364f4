/*
 * Loads the trip named in the address and hands it to `Trip` once it is there. If the first load
 * fails, it supplies a header of its own, because the usual one is part of `Trip`.
 */
import { useParams } from 'react-router';
import { gotNoAnswer } from '#/api/senders.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { unreadText } from '../client.ts';
import { useTrip } from './client.ts';
import { Trip } from './Trip.tsx';

const back = { to: '/grocery/shopping', label: 'Shopping' };

export function ShoppingTripPage() {
  const { tripId = '' } = useParams();
  const read = useTrip(tripId);
  // The key remounts `Trip` for another trip, so an open dialog doesn't carry over from one list
  // to the next.
  return (
    <PageFrame
      narrow
      breadcrumbs={[{ label: back.label, path: back.to }, { label: read.data?.name ?? 'List' }]}
    >
      {read.isLoadingError && (
        <PageHeader back={back} title={gotNoAnswer(read.error) ? 'List' : 'List not found'} />
      )}
      <Loaded
        read={read}
        loading="Loading list…"
        failed={unreadText('This list could not be loaded.', read)}
      >
        {(trip) => <Trip key={trip.id} stored={trip} />}
      </Loaded>
    </PageFrame>
  );
}
