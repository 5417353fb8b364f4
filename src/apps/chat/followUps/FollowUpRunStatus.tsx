/*
 * Shows a run's state as a badge, followed by its summary and error if it has them.
 */
import { Badge } from '#/ui/kit/Badge.tsx';
import type { FollowUpRun } from '../records.ts';
import styles from './FollowUpRunStatus.module.css';
import { runStatusText } from './records.ts';

export function FollowUpRunStatus({ run }: { run: FollowUpRun }) {
  const text = runStatusText(run);
  // The colour follows the displayed text, so rewording Failed or Notified in runStatusText turns
  // that badge muted.
  const tone = text === 'Failed' ? 'danger' : text === 'Notified' ? 'success' : 'muted';
  return (
    <div className={styles.status}>
      <Badge variant={tone} size="sm">
        {text}
      </Badge>
      {run.summary && <p>{run.summary}</p>}
      {run.error && <p className={styles.error}>{run.error}</p>}
    </div>
  );
}
