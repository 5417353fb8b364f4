/*
 * Shows the buttons for how the user feels right now on a health card that links to the Feelings
 * page. The set-up is read first, and Loaded shows its loading or failure text until the feelings
 * can be passed on.
 */
import { Loaded } from '#/ui/page/Loaded.tsx';
import { HealthCard } from '../HealthCard.tsx';
import { useFeelingsSetup } from './client.ts';
import { RightNowFeelings } from './moments/RightNowFeelings.tsx';
import { feelingsPath } from './paths.ts';

export function FeelingsHealthCard() {
  const setup = useFeelingsSetup();
  // The card already carries the name, so RightNowFeelings is told to leave out its own heading.
  return (
    <HealthCard kind="moment" name="Right now I feel" href={feelingsPath}>
      <Loaded
        read={setup}
        loading="Loading feelings…"
        failed="Could not load feelings."
        guess={120}
      >
        {({ feelings }) => <RightNowFeelings feelings={feelings} heading={false} />}
      </Loaded>
    </HealthCard>
  );
}
