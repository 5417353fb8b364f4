/*
 * Says where the confirmation link was sent and when it expires, and offers to send it again or to
 * cancel.
 */
import { MailCheck } from 'lucide-react';
import type { UserProfile } from '#/api/iamRecords.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { useCancelEmailChange, useResendLink } from '../client.ts';
import { relativeTimeText } from '../relativeTimeText.ts';
import styles from './PendingEmailNotice.module.css';

interface PendingEmailNoticeProps {
  pending: NonNullable<UserProfile['pending_email']>;
  /**
   * Whether the account already has an address. If so, the text says that signing in with it goes
   * on, and cancelling ends a change; if not, the pending address is the first one.
   */
  hasEmail: boolean;
}

/** Shown while a new address is waiting for confirmation. */
export function PendingEmailNotice({ pending, hasEmail }: PendingEmailNoticeProps) {
  // Resending and cancelling are separate mutations, so each button shows its own progress.
  const resend = useResendLink();
  const cancel = useCancelEmailChange(hasEmail);
  return (
    <div className={styles.notice}>
      <MailCheck size={16} strokeWidth={1.75} aria-hidden="true" />
      <div>
        <p role="status">
          Link sent to <strong>{pending.address}</strong>.{' '}
          {hasEmail
            ? 'You keep signing in with your current email until you open it.'
            : 'Open it to start using this address.'}{' '}
          The link expires {relativeTimeText(pending.expires_at)}.
        </p>
        <div className={styles.actions}>
          <Button variant="link" size="sm" busy={resend} onClick={() => resend.mutate()}>
            Resend
          </Button>
          <Button variant="link" size="sm" busy={cancel.isPending} onClick={() => cancel.mutate()}>
            {hasEmail ? 'Cancel change' : 'Cancel'}
          </Button>
        </div>
      </div>
    </div>
  );
}
