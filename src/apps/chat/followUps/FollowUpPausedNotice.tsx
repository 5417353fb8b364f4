/*
 * Tells the user that the chat's follow-up is paused and offers to resume it; with no controls, no
 * follow-up or another status it renders nothing.
 */
import { Notice } from '#/ui/kit/Notice.tsx';
import styles from './FollowUpPausedNotice.module.css';
import { useChatFollowUp } from './followUpContext.ts';
import { PauseButton } from './PauseButton.tsx';

export function FollowUpPausedNotice() {
  const controls = useChatFollowUp();
  if (controls?.followup?.status !== 'paused') return null;
  return (
    <Notice tone="info" className={styles.notice}>
      <div className={styles.line}>
        This chat’s follow-up is paused.
        <PauseButton controls={controls} />
      </div>
    </Notice>
  );
}
