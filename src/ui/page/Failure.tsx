import type { ReactNode } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import styles from './Failure.module.css';

export interface FailureProps {
  /** What the user can do about it: "Try again". */
  action?: { label: string; run: () => void } | false | undefined;
  children: ReactNode;
}

/** Shows what failed, with a button for what the user can do about it. */
export function Failure({ action, children }: FailureProps) {
  return (
    <Notice tone="error" className={action ? styles.withAction : undefined}>
      <div className={styles.failure}>
        <span>{children}</span>
        {action && (
          <Button variant="ghost" size="sm" onClick={action.run}>
            {action.label}
          </Button>
        )}
      </div>
    </Notice>
  );
}
