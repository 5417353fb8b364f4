import type { FailingWrites } from '#/api/failureView.ts';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';

/** Shows why a page's last change was not saved. */
export function ChangeFailure({ write }: { write: FailingWrites }) {
  return (
    <WriteFailure stays write={write}>
      Could not save. Try again.
    </WriteFailure>
  );
}
