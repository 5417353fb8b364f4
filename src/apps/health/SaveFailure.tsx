import type { FailingWrites } from '#/api/failureView.ts';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';

interface SaveFailureProps {
  write: FailingWrites;
  className?: string | undefined;
  stays?: boolean;
}

/** Shows why a write in Health failed. Render it always: without it, the shell shows the failure. */
export function SaveFailure(props: SaveFailureProps) {
  return <WriteFailure {...props}>Could not save. Try again.</WriteFailure>;
}
