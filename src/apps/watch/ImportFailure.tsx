import type { FailingWrite } from '#/api/failureView.ts';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';
import styles from './ImportFailure.module.css';

/** Placed after a list of titles and sticky, since the button that failed may be far above. */
export function ImportFailure({ write, children }: { write: FailingWrite; children: string }) {
  return (
    <WriteFailure write={write} className={styles.failure}>
      {children}
    </WriteFailure>
  );
}
