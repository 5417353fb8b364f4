/*
 * Runs the check-in page from its query: `moment` opens the steps for a kept moment, `request`
 * waits for a press on the phone, and with neither the user chooses a feeling. Choosing and
 * waiting both end by setting the moment, which swaps in the steps. The address stays the same
 * meanwhile, so the state and not the query tells where the check-in is.
 */
import { useState } from 'react';
import { useLocation } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import { useKeptMoment } from '../moments/useKeptMoment.ts';
import { feelingsTrail } from '../paths.ts';
import { CheckInSteps } from './CheckInSteps.tsx';
import { ChooseFeeling } from './ChooseFeeling.tsx';
import { useCloseCheckIn } from './useCloseCheckIn.ts';
import { WaitForPress } from './WaitForPress.tsx';

/** Each press or moment starts with fresh state. */
export function FeelingCheckInPage() {
  const { search } = useLocation();
  return <FeelingCheckIn key={search} query={new URLSearchParams(search)} />;
}

function FeelingCheckIn({ query }: { query: URLSearchParams }) {
  // The query only gives the first value. A changed query reaches this state because the key above
  // mounts the component anew.
  const [moment, setMoment] = useState(query.get('moment'));
  const [request, setRequest] = useState(query.get('request'));
  const close = useCloseCheckIn(query.get('from') === 'widget');
  // Both are set together. With a uuid the steps open; with null the request must be cleared too,
  // or the page would go on waiting instead of letting the user choose.
  const endPress = (momentUuid: string | null) => {
    setRequest(null);
    setMoment(momentUuid);
  };
  return (
    <PageFrame narrow breadcrumbs={[...feelingsTrail(), { label: 'Check in' }]}>
      {moment ? (
        <MomentCheckIn key={moment} uuid={moment} onClose={close} />
      ) : request ? (
        <WaitForPress request={request} onEnd={endPress} onClose={close} />
      ) : (
        <ChooseFeeling onChosen={setMoment} onClose={close} />
      )}
    </PageFrame>
  );
}

function MomentCheckIn({ uuid, onClose }: { uuid: string; onClose: () => void }) {
  const { kept, isLoading, failure } = useKeptMoment(uuid);
  // What is kept is asked first, so a later reload or failure does not take the steps away from
  // the user.
  if (kept) return <CheckInSteps {...kept} onClose={onClose} />;
  if (isLoading) return <LoadingLine>Loading feeling…</LoadingLine>;
  return <Failure action={{ label: 'Close', run: onClose }}>{failure}</Failure>;
}
