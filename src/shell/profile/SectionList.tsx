/*
 * Draws the start page of the settings on a phone: a card that leads to the profile, a row for
 * each other section, and the button to sign out. The values in the rows come from one hook, which
 * takes the account from the given profile and reads the theme, notification settings and sessions
 * itself. The list doesn't wait for those reads: a row without a value is already a working link,
 * and its text follows when the data arrives.
 */
import { ChevronRight, LogOut } from 'lucide-react';
import { Link } from 'react-router';
import { useNotificationSettingsQuery, useSignInSessionsQuery } from '#/api/iam.ts';
import { type NotificationSettings, shownName, type UserProfile } from '#/api/iamRecords.ts';
import { useTheme } from '#/ui/theme/theme.ts';
import { useSignOut } from '../layout/user/useSignOut.ts';
import { themeChoices } from './appearance/themeChoices.ts';
import { emailedKinds } from './notifications/emailCopyKinds.ts';
import { ProfilePhoto } from './photo/ProfilePhoto.tsx';
import {
  type ProfileSection,
  type ProfileSectionId,
  profileSectionPath,
} from './profileSections.ts';
import styles from './SectionList.module.css';

interface SectionListProps {
  sections: readonly ProfileSection[];
  profile: UserProfile;
}

/** On a phone: links to the sections, each with its current setting. */
export function SectionList({ sections, profile }: SectionListProps) {
  const values = useSectionValues(profile);
  const signOut = useSignOut();
  const name = shownName(profile);
  return (
    <>
      <Link to="/profile/profile" aria-label={`Edit profile, ${name}`} className={styles.card}>
        <ProfilePhoto avatarId={profile.avatar_id} name={name} size="xl" />
        <span className={styles.who}>
          <strong>{name}</strong>
          <span>{profile.headline || 'Add a headline'}</span>
        </span>
        <ChevronRight size={16} aria-hidden="true" />
      </Link>
      <h2 className={styles.heading}>Settings</h2>
      <ul className={styles.list}>
        {sections
          .filter(({ id }) => id !== 'profile')
          .map(({ id, label, icon: Icon }) => (
            <li key={id}>
              <Link to={profileSectionPath(id, true)} className={styles.row}>
                <Icon size={20} strokeWidth={1.75} aria-hidden="true" />
                <span className={styles.label}>{label}</span>
                <span className={styles.value}>{values[id]}</span>
                <ChevronRight size={16} aria-hidden="true" />
              </Link>
            </li>
          ))}
      </ul>
      <ul className={styles.list}>
        <li>
          <button type="button" className={styles.row} onClick={signOut}>
            <LogOut size={20} strokeWidth={1.75} aria-hidden="true" />
            Sign out
          </button>
        </li>
      </ul>
    </>
  );
}

/** The current setting of each section that a short text can summarise. */
function useSectionValues(
  profile: UserProfile,
): Partial<Record<ProfileSectionId, string | undefined>> {
  const { preference } = useTheme();
  // The outer `data` is the query's result, undefined until it has loaded; the inner one is the
  // content of the response.
  const notifications = useNotificationSettingsQuery().data?.data;
  const sessions = useSignInSessionsQuery().data?.data;
  // A section that isn't named here, such as `app`, has no value, and neither has one whose read
  // hasn't arrived. React draws nothing for undefined, so the row then shows just its label. The
  // number of devices is the number of sessions: three give "3".
  return {
    account: accountValue(profile),
    appearance: themeChoices.find(({ id }) => id === preference)?.label,
    notifications: notifications && notificationsValue(notifications, profile.email),
    devices: sessions && String(sessions.length),
  };
}

function accountValue({ email, pending_email }: UserProfile): string {
  // A verified address wins, even while a change to another one is pending. "Confirm your email"
  // therefore appears only as long as there is no verified address to show.
  if (email?.verified) return email.address;
  return pending_email ? 'Confirm your email' : 'Add email';
}

function notificationsValue(settings: NotificationSettings, email: UserProfile['email']) {
  // Without an address there is nothing to say about emails, so the row stays without a value
  // instead of reading "Inbox only".
  if (!email) return undefined;
  // Three kinds that are sent by email give "3 by email"; none gives "Inbox only".
  const { length } = emailedKinds(settings, email);
  return length > 0 ? `${length} by email` : 'Inbox only';
}
