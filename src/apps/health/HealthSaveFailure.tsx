import type { FailingSaves } from '#/api/failureView.ts';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';

interface HealthSaveFailureProps {
  saving: FailingSaves;
  className?: string | undefined;
  stays?: boolean;
  again?: () => void;
}

/** Shows why a save in Health failed. Render it always: without it, the shell shows the failure. */
export function HealthSaveFailure(props: HealthSaveFailureProps) {
  return <SaveFailure {...props}>Could not save. Try again.</SaveFailure>;
}
