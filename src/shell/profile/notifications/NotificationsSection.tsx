import { useRef } from 'react';
import { Link } from 'react-router';
import {
  getNotificationSettings,
  updateNotificationSettings,
  useNotificationSettingsQuery,
} from '#/api/iam.ts';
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
        guess={180}
        canRetry
      >
        {({ data }) => <EmailCopies email={email} settings={data} onChange={change} />}
      </Loaded>
    </SettingsSection>
  );
}

interface EmailCopiesProps extends EmailProps {
  settings: NotificationSettings;
  onChange: (changed: EmailChoices) => void;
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
            onChange={(on) => onChange({ [kind.key]: on })}
          />
        </SettingRow>
      ))}
    </SectionCard>
  );
}

type EmailChoices = NotificationSettings['email_copies'];

/** Each press shows at once. Saves run one after another, each applied to the server's latest settings. */
function useSaveNotifications() {
  const { changeNotificationSettings, refreshNotificationSettings } = useProfileCache();
  const newest = useRef<EmailChoices>(undefined);
  const { save, ...queue } = useSectionAutosave({
    submit: async (changed: EmailChoices) => {
      const { email_copies } = (await getNotificationSettings()).data;
      const { data } = await updateNotificationSettings({
        email_copies: { ...email_copies, ...changed },
      });
      // The answer to an earlier press must not undo a later one.
      if (changed === newest.current) changeNotificationSettings(data.email_copies);
    },
    fallbackError: "Couldn't save.",
    onLost: refreshNotificationSettings,
  });
  return {
    ...queue,
    change: (changed: EmailChoices) => {
      newest.current = changed;
      changeNotificationSettings(changed);
      save(changed);
    },
  };
}
