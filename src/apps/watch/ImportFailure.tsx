import type { FailingWrite } from '#/api/failureView.ts';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';
import styles from './ImportFailure.module.css';

/** Follows a list of titles and stays on view: the button that failed may be far above its end. */
export function ImportFailure({ write, children }: { write: FailingWrite; children: string }) {
  return (
    <WriteFailure write={write} className={styles.failure}>
      {children}
    </WriteFailure>
  );
}
