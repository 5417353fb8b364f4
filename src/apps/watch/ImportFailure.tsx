import { WriteFailure } from '#/ui/page/WriteFailure.tsx';
import styles from './ImportFailure.module.css';

/** Follows a list of titles and stays on view: the button that failed may be far above its end. */
export function ImportFailure({ error, children }: { error: Error | null; children: string }) {
  return (
    <WriteFailure error={error} className={styles.failure}>
      {children}
    </WriteFailure>
  );
}
