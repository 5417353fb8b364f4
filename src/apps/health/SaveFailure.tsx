import type { FailingWrites } from '#/api/failureView.ts';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';

interface SaveFailureProps {
  write: FailingWrites;
  className?: string | undefined;
}

/** Says why a write of Health failed. Draw it also while there is no failure: without it the shell says it. */
export function SaveFailure(props: SaveFailureProps) {
  return <WriteFailure {...props}>Could not save. Try again.</WriteFailure>;
}
