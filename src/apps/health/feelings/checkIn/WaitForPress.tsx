/*
 * Keeps the user informed while a press on the phone's widget is uploaded, and reports its end
 * once. It follows the press through usePressStatus; when there is a moment, or nothing is waiting
 * any more, it calls onEnd and the page moves on.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { formatClockTime } from '#/ui/dates/dates.ts';
import { Notice } from '#/ui/kit/Notice.tsx';
import { healthQueryKeys } from '../../client.ts';
import styles from '../feelings.module.css';
import { usePressStatus } from '../phone/client.ts';
import { Step } from '../Step.tsx';

interface WaitForPressProps {
  request: string;
  /** Called with the moment that the press created, if it did. */
  onEnd: (momentUuid: string | null) => void;
  onClose: () => void;
}

/** Waits for a press on the phone's widget, which the phone keeps until it has uploaded it. */
export function WaitForPress({ request, onEnd, onClose }: WaitForPressProps) {
  const { data: press, isError } = usePressStatus(request);
  const cache = useQueryClient();
  // An unread status is undefined and does not count as ended, so loading or a failed read keeps
  // the screen waiting. A moment ends the wait even if `waiting` is still true.
  const hasEnded = press !== undefined && (Boolean(press.momentUuid) || !press.waiting);
  // An effect event sees the latest press and onEnd, without a new onEnd from the parent running
  // the effect again. The health queries are marked stale before the page moves on, since they may
  // have been read before the moment existed. A press that ended without a moment reports null.
  const end = useEffectEvent(() => {
    if (press?.momentUuid) void cache.invalidateQueries({ queryKey: healthQueryKeys.all });
    onEnd(press?.momentUuid ?? null);
  });
  // Depends on the flag alone, so further status reads after the end do not report it again.
  useEffect(() => {
    if (hasEnded) end();
  }, [hasEnded]);

  return (
    <Step
      kept={
        press?.at && (
          <p className={styles.quiet}>
            {press.name} · {formatClockTime(press.at)} · kept
          </p>
        )
      }
      title="Your feeling is kept on this phone."
      onClose={onClose}
    >
      <p className={styles.quiet} role="status">
        {press?.offline
          ? 'It will upload when your phone is back online. You can add what is behind it then.'
          : 'Waiting for it to upload. The next question will open when it is ready.'}
      </p>
      {isError && (
        <Notice tone="error">
          Could not load this press. Your feeling stays kept on this phone.
        </Notice>
      )}
    </Step>
  );
}
