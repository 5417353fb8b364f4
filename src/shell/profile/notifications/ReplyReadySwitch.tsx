/*
 * Turns the notices for finished replies on or off on this device. A press runs a mutation that
 * stores the wish and, when turning on, asks for permission. Its outcome either moves the switch
 * or puts the stored setting back, and also supplies the text of a problem.
 */
import { useMutation } from '@tanstack/react-query';
import { useState } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import {
  askReplyReadyPermission,
  replyReadyEnabled,
  setReplyReadyNotifications,
} from '#/platform/replyReadyNotices.ts';
import { Switch } from '#/ui/kit/Switch.tsx';
import { SettingRow } from '../SettingRow.tsx';
import styles from '../settingRows.module.css';

const label = 'Notify me when a reply is ready';

export function ReplyReadySwitch() {
  const platform = usePlatform();
  const [on, setOn] = useState(() => replyReadyEnabled(platform));
  const change = useMutation({
    mutationFn: async (wish: boolean) => {
      setReplyReadyNotifications(platform, wish);
      // Turning off needs no permission, so it counts as allowed without asking.
      return !wish || (await askReplyReadyPermission(platform)) === 'granted';
    },
    // If the mutation threw, allowed is undefined, so a failure is undone like a refusal: the
    // stored setting goes back to on, the value from before the press.
    onSettled: (allowed, _failure, wish) => {
      if (allowed) setOn(wish);
      else setReplyReadyNotifications(platform, on);
    },
  });
  // A refused permission is a result of false, not an error. Before the first press data is
  // undefined, which must not show the message.
  const problem = change.isError
    ? 'Could not enable notifications on this device.'
    : change.data === false && 'Allow notifications for Ostrel to turn this on.';

  return (
    <SettingRow
      title={label}
      line={
        <>
          On this device, when Ostrel is in the background.
          {problem && (
            <span role="alert" className={styles.problem}>
              {problem}
            </span>
          )}
        </>
      }
    >
      <Switch
        label={label}
        checked={change.isPending ? change.variables : on}
        disabled={change.isPending}
        onChange={(wish) => change.mutate(wish)}
      />
    </SettingRow>
  );
}
