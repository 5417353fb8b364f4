/*
 * Shows the account's email address and password, and lets the user change one of them at a time.
 * The email form opens within the card, in the place of the notice about a pending address; the
 * password form opens as a dialog. Both are mounted only while they are in use, so what was typed
 * into a password field is gone once they close.
 */
import { KeyRound, Mail } from 'lucide-react';
import { useState } from 'react';
import type { UserProfile } from '#/api/iamRecords.ts';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { SettingRow } from '../SettingRow.tsx';
import { SettingsSection } from '../SettingsSection.tsx';
import styles from '../settingRows.module.css';
import { ChangePasswordDialog } from './ChangePasswordDialog.tsx';
import { EmailChangeForm } from './EmailChangeForm.tsx';
import { PendingEmailNotice } from './PendingEmailNotice.tsx';

export function AccountSection({ profile: { email, pending_email } }: { profile: UserProfile }) {
  // One value for both, so they can't be open together: choosing the password closes the email
  // form. Null means that neither is open.
  const [changing, setChanging] = useState<'email' | 'password' | null>(null);
  const close = () => setChanging(null);
  // While an address is pending, the button that changes the email is hidden, and the notice
  // offers to resend the link or cancel instead. `hasEmail` is also true for an address that isn't
  // verified.
  return (
    <SettingsSection section="account">
      <SectionCard flush>
        <SettingRow
          icon={Mail}
          title="Email"
          line={
            email ? (
              <>
                {email.address}{' '}
                {email.verified && (
                  <Badge variant="success" size="sm">
                    Verified
                  </Badge>
                )}
              </>
            ) : (
              'No email address yet'
            )
          }
        >
          {changing !== 'email' && !pending_email && (
            <Button variant="ghost" size="sm" onClick={() => setChanging('email')}>
              {email ? 'Change' : 'Add email'}
            </Button>
          )}
        </SettingRow>
        {changing === 'email' ? (
          <EmailChangeForm currentAddress={email?.address} onClose={close} />
        ) : (
          pending_email && (
            <div className={styles.under}>
              <PendingEmailNotice pending={pending_email} hasEmail={email !== null} />
            </div>
          )
        )}
        <SettingRow
          icon={KeyRound}
          title="Password"
          line="Changing it signs out your other devices."
        >
          <Button variant="ghost" size="sm" onClick={() => setChanging('password')}>
            Change password
          </Button>
        </SettingRow>
      </SectionCard>
      {changing === 'password' && <ChangePasswordDialog onClose={close} />}
    </SettingsSection>
  );
}
