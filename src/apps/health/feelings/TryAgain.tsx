/*
 * Shows why a save failed, with a button that runs its `again`. Without a failure text it renders
 * nothing, so a step can keep it mounted all the time, as CheckInSteps does.
 */
import { type FailingSave, useFailureText } from '#/api/failureView.ts';
import { Failure } from '#/ui/page/Failure.tsx';

export interface TryAgainProps {
  saving: FailingSave & { again: () => void };
}

/** Why something was not saved, with another try. */
export function TryAgain({ saving }: TryAgainProps) {
  const failure = useFailureText(saving, 'Could not save. Try again.');
  if (!failure) return null;
  return <Failure action={{ label: 'Try again', run: saving.again }}>{failure}</Failure>;
}
