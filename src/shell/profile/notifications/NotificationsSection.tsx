/*
 * Brings together a notification switch for this device and a list of the messages that can also
 * be sent by email. The email settings come from useEmailCopies and are passed down to the rows; a
 * press on a row goes back up through onSwitch to set, which sends the change without a save
 * button. The rows depend on a confirmed address: without one, a notice links to the account
 * section and the switches are disabled.
 */
import { Link } from 'react-router';
import type { NotificationSettings, UserProfile } from '#/api/iamRecords.ts';
import { SavingStatus } from '#/ui/fields/SavingStatus.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Switch } from '#/ui/kit/Switch.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useEmailCopies } from '../client.ts';
import { profileSectionPath } from '../profileSections.ts';
import { SettingRow } from '../SettingRow.tsx';
import { SettingsSection } from '../SettingsSection.tsx';
import styles from '../settingRows.module.css';
import { emailCopyKinds, emailedKinds } from './emailCopyKinds.ts';
import { ReplyReadySwitch } from './ReplyReadySwitch.tsx';

interface EmailProps {
  email: UserProfile['email'];
}

export function NotificationsSection({ email }: EmailProps) {
  // Used only to build the link to the account section.
  const phone = useDeviceClass() === 'mobile';
  // Loaded follows read, but the rows draw shown, which also holds presses that are still being
  // saved or have failed. Drawing read's data instead would leave a switch unmoved until the
  // settings were read again.
  const { read, shown, saving, set } = useEmailCopies();
  return (
    <SettingsSection
      section="notifications"
      side={<SavingStatus saving={saving} failed="Couldn't save." retryLabel="Retry" />}
    >
      <SectionCard flush>
        <ReplyReadySwitch />
      </SectionCard>
      {!email?.verified && (
        <Notice tone="info">
          Add and confirm an email address to receive email copies.{' '}
          <Link to={profileSectionPath('account', phone)}>Go to Account</Link>
        </Notice>
      )}
      <Loaded
        read={read}
        loading="Loading notification settings…"
        failed="Couldn't load notification settings."
        guess={180}
        canRetry
      >
        {() => <EmailCopies email={email} settings={shown} onSwitch={set} />}
      </Loaded>
    </SettingsSection>
  );
}

/**
 * The settings are those to draw, not necessarily those on the server yet; onSwitch gets the
 * kind's key and the state it should have.
 */
interface EmailCopiesProps extends EmailProps {
  settings: NotificationSettings;
  onSwitch: (kind: string, on: boolean) => void;
}

function EmailCopies({ email, settings, onSwitch }: EmailCopiesProps) {
  // The result holds the very objects of emailCopyKinds, so includes can compare them by identity
  // below. Without a confirmed address it is empty: a copy that is set to on is then drawn as off,
  // but its setting is not changed.
  const emailed = emailedKinds(settings, email);
  return (
    <SectionCard flush>
      <div aria-hidden="true" className={styles.columns}>
        <span>Message</span>
        <span>Also email me</span>
      </div>
      {emailCopyKinds.map((kind) => (
        <SettingRow key={kind.key} title={kind.label} line={kind.detail}>
          <Switch
            label={`Email ${kind.label.toLowerCase()}`}
            checked={emailed.includes(kind)}
            disabled={!email?.verified}
            onChange={(on) => onSwitch(kind.key, on)}
          />
        </SettingRow>
      ))}
    </SectionCard>
  );
}
