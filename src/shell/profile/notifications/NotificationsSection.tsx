import { useRef } from 'react';
import { Link } from 'react-router';
import { updateNotificationSettings, useNotificationSettingsQuery } from '#/api/iam.ts';
import type { NotificationSettings, UserProfile } from '#/api/iamRecords.ts';
import { AutosaveStatus } from '#/ui/autosave/AutosaveStatus.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Switch } from '#/ui/kit/Switch.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { profileSectionPath } from '../profileSections.ts';
import { SettingRow } from '../SettingRow.tsx';
import { SettingsSection } from '../SettingsSection.tsx';
import styles from '../settingRows.module.css';
import { useProfileCache } from '../useProfileCache.ts';
import { useSectionAutosave } from '../useSectionAutosave.ts';
import { emailCopyKinds, emailedKinds } from './emailCopyKinds.ts';
import { ReplyReadySwitch } from './ReplyReadySwitch.tsx';

interface EmailProps {
  email: UserProfile['email'];
}

export function NotificationsSection({ email }: EmailProps) {
  const phone = useDeviceClass() === 'mobile';
  const settings = useNotificationSettingsQuery();
  const { change, ...queue } = useSaveNotifications();
  return (
    <SettingsSection
      section="notifications"
      side={<AutosaveStatus {...queue} retryLabel="Retry" />}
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
        read={settings}
        loading="Loading notification settings…"
        failed="Couldn't load notification settings."
        canRetry
      >
        {({ data }) => <EmailCopies email={email} settings={data} onChange={change} />}
      </Loaded>
    </SettingsSection>
  );
}

interface EmailCopiesProps extends EmailProps {
  settings: NotificationSettings;
  onChange: (settings: NotificationSettings) => void;
}

function EmailCopies({ email, settings, onChange }: EmailCopiesProps) {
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
            onChange={(on) =>
              onChange({ email_copies: { ...settings.email_copies, [kind.key]: on } })
            }
          />
        </SettingRow>
      ))}
    </SectionCard>
  );
}

/** Each press shows at once and saves the whole map, one save after the other. */
function useSaveNotifications() {
  const { setNotificationSettings, refreshNotificationSettings } = useProfileCache();
  const newest = useRef<NotificationSettings>(undefined);
  const { save, ...queue } = useSectionAutosave({
    submit: async (settings: NotificationSettings) => {
      const { data } = await updateNotificationSettings(settings);
      // The answer to an earlier press must not flip back what was pressed since.
      if (settings === newest.current) setNotificationSettings(data);
    },
    fallbackError: "Couldn't save.",
    onLost: refreshNotificationSettings,
  });
  return {
    ...queue,
    change: (settings: NotificationSettings) => {
      newest.current = settings;
      setNotificationSettings(settings);
      save(settings);
    },
  };
}
