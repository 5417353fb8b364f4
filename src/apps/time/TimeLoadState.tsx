import { Button } from '#/ui/kit/Button.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import styles from './time.module.css';

/** Stands in for a read that has no answer yet. */
export function TimeLoadState({
  read,
  what,
}: {
  read: { isError: boolean; refetch: () => unknown };
  what: string;
}) {
  if (!read.isError) return <LoadingLine>Loading {what}…</LoadingLine>;
  return (
    <Notice tone="error">
      <span className={styles.buttons}>
        Could not load {what}.
        <Button variant="ghost" size="sm" onClick={() => read.refetch()}>
          Retry
        </Button>
      </span>
    </Notice>
  );
}
