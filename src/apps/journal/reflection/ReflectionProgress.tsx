/*
 * Shows how long the user has been waiting for a question or for the written page, with a button
 * to stop. The time counts from when the component was mounted, so a new wait starts at zero only
 * if it is mounted again.
 */
import { useState } from 'react';
import { formatMinSec } from '#/ui/dates/clock.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import shared from '../journal.module.css';
import styles from './reflection.module.css';
import { reflectionWaitingText } from './waitingText.ts';

interface ReflectionProgressProps {
  /** Waiting for the written page, not for a question. */
  writing?: boolean;
  onStop: () => void;
}

export function ReflectionProgress({ writing, onStop }: ReflectionProgressProps) {
  const now = useNow(1000);
  // useState keeps only its first value, so this stays the time of the first render while `now`
  // moves on.
  const [startedAt] = useState(now);
  // Whole seconds, rounded down: 3400 ms after the start gives 3. The lower bound keeps the count
  // from going negative if the clock is set back.
  const seconds = Math.max(0, Math.floor((now - startedAt) / 1000));
  // The timer has its live region turned off, so that screen readers don't announce each second.
  return (
    <div className={shared.row}>
      <LoadingLine className={styles.waiting}>
        {writing ? 'Writing your page…' : reflectionWaitingText(seconds)}
      </LoadingLine>
      <span role="timer" aria-live="off" className={shared.quiet}>
        {formatMinSec(seconds)}
      </span>
      <Button variant="ghost" size="sm" onClick={onStop}>
        Stop
      </Button>
    </div>
  );
}
