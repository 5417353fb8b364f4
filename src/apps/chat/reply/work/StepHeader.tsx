/*
 * Draws the heading of a step or group: its icon, label, number of calls and failures. While it
 * runs, a spinner replaces the icon, a clock may follow, and the status role lets screen readers
 * announce changes.
 */
import { LoaderCircle, type LucideIcon } from 'lucide-react';
import { formatMinSec } from '#/ui/dates/clock.ts';
import styles from './steps.module.css';

interface StepHeaderProps {
  icon: LucideIcon;
  label: string;
  running?: boolean;
  failed?: number;
  count?: number;
  /** In milliseconds; shown only while it runs. */
  duration?: number | undefined;
}

export function StepHeader(props: StepHeaderProps) {
  // A count shows from 2 up and failures from 1 up. While running, a duration of 65400 is passed
  // to the formatter as 65 whole seconds.
  const { icon: Icon, label, running = false, failed = 0, count = 1, duration } = props;
  return (
    <div className={styles.header} role={running ? 'status' : undefined}>
      {running ? <BusyIcon /> : <Icon size={16} strokeWidth={1.75} aria-hidden="true" />}
      <span className={styles.label}>{label}</span> {count > 1 && <span>× {count}</span>}{' '}
      {failed > 0 && <span className={styles.failed}>{failed} failed</span>}{' '}
      {running && duration !== undefined && (
        // Keeps screen readers from announcing it every second.
        <span className={styles.clock} aria-live="off">
          {formatMinSec(Math.floor(duration / 1000))}
        </span>
      )}
    </div>
  );
}

export const BusyIcon = ({ size = 16 }: { size?: number }) => (
  <LoaderCircle className={styles.busy} size={size} strokeWidth={1.75} aria-hidden="true" />
);
