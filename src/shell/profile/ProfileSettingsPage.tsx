/*
 * Shows the profile and settings in a layout chosen by the device class and the `section` in the
 * address. A wide screen gets one long page, scrolled to the section, except that shopping stands
 * alone. A phone gets the list of sections or a single one. The address is checked first, then the
 * profile is read, and its data goes down to the sections as a prop. Sections that belong to apps
 * come from the registry.
 */
import { Navigate, useLocation, useParams } from 'react-router';
import { useProfileQuery } from '#/api/iam.ts';
import type { UserProfile } from '#/api/iamRecords.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { usePageTitle } from '#/ui/frame/pageTitle.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { AppPiece } from '#/ui/page/AppPiece.tsx';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { SectionAnchors } from '#/ui/page/SectionAnchors.tsx';
import { ToastProvider } from '#/ui/page/ToastProvider.tsx';
import { useRegistry } from '../registry.ts';
import { ThisAppSettings } from '../thisApp/ThisAppSettings.tsx';
import { AccountSection } from './account/AccountSection.tsx';
import { AppearanceSection } from './appearance/AppearanceSection.tsx';
import { ProfileSectionBody } from './details/ProfileSectionBody.tsx';
import { DevicesSection } from './devices/DevicesSection.tsx';
import { NotificationsSection } from './notifications/NotificationsSection.tsx';
import styles from './ProfileSettingsPage.module.css';
import {
  type ProfileSection,
  type ProfileSectionId,
  useProfileSections,
} from './profileSections.ts';
import { SectionList } from './SectionList.tsx';
import { SettingsSection } from './SettingsSection.tsx';
import { useScrollToSection } from './useScrollToSection.ts';

/** The user's profile and personal settings: one long page, or on a phone one page per section. */
export function ProfileSettingsPage() {
  const { section } = useParams();
  const phone = useDeviceClass() === 'mobile';
  const sections = useProfileSections();
  // Undefined without a section in the address, but also with one that isn't in the list. The
  // redirect below tells the two apart by looking at `section`.
  const open = sections.find(({ id }) => id === section);
  // Stands before the redirect because hooks must run in the same order at each render.
  usePageTitle(phone && open ? open.label : 'Profile & settings');

  // An address such as `/profile/abc` leads to the start of the settings. `replace` drops it from
  // the history: otherwise Back would return to it and be redirected again.
  if (section && !open) return <Navigate to="/profile" replace />;
  // Shopping on a wide screen skips `ProfileAndSettings`, so it doesn't wait for the profile.
  return (
    <PageFrame narrow>
      <div className={styles.column}>
        {!phone && open?.id === 'shopping' ? (
          <AppSection section="shopping" />
        ) : (
          <ToastProvider>
            <ProfileAndSettings sections={sections} open={open} phone={phone} />
          </ToastProvider>
        )}
      </div>
    </PageFrame>
  );
}

interface ProfileAndSettingsProps {
  sections: readonly ProfileSection[];
  open: ProfileSection | undefined;
  phone: boolean;
}

/**
 * Reads the profile before a layout is chosen, so the sections get it loaded and needn't handle
 * its absence.
 */
function ProfileAndSettings({ sections, open, phone }: ProfileAndSettingsProps) {
  // The link that confirms an address opens in another window.
  const profile = useProfileQuery({ staleTime: 0 });
  return (
    <Loaded
      read={profile}
      loading="Loading your profile…"
      failed="Couldn't load your profile."
      canRetry
    >
      {({ data }) => {
        // The device is decided first: on a wide screen `open` is merely the place to scroll to,
        // while on a phone it decides between the list and a section.
        if (!phone) return <OnePage sections={sections} open={open} profile={data} />;
        if (!open) return <SectionList sections={sections} profile={data} />;
        return <Section id={open.id} profile={data} />;
      }}
    </Loaded>
  );
}

interface OnePageProps extends Omit<ProfileAndSettingsProps, 'phone'> {
  profile: UserProfile;
}

function OnePage({ sections, open, profile }: OnePageProps) {
  const { hash } = useLocation();
  // The hash wins over the section: `/profile/account#devices` scrolls to `devices`. Without a
  // hash, `slice` gives an empty string, which `||` passes over and `??` would not.
  useScrollToSection(hash.slice(1) || open?.id);
  return (
    <>
      <PageHeader
        title="Profile & settings"
        summary="How you appear in Ostrel, and how Ostrel works for you."
      />
      <SectionAnchors label="Profile and settings sections" sections={sections} />
      {sections.map(({ id }) => (
        <Section key={id} id={id} profile={profile} />
      ))}
    </>
  );
}

function Section({ id, profile }: { id: ProfileSectionId; profile: UserProfile }) {
  switch (id) {
    case 'profile':
      return <ProfileSectionBody profile={profile} />;
    case 'account':
      return <AccountSection profile={profile} />;
    case 'appearance':
      return <AppearanceSection />;
    case 'notifications':
      return <NotificationsSection email={profile.email} />;
    case 'app':
      return <ThisAppSettings Frame={SettingsSection} />;
    case 'devices':
      return <DevicesSection />;
    // Only the ids that `AppSection` accepts may remain here. A new id without a case of its own
    // fails to compile.
    default:
      return <AppSection section={id} />;
  }
}

/** A section provided by an app. */
function AppSection({ section }: { section: 'health' | 'shopping' }) {
  // Undefined if no app provides the section, and then nothing is drawn.
  const piece = useRegistry().profileSections.find((one) => one.section === section);
  return (
    piece && (
      <AppPiece waiting={<KeptRoom name={section} guess={500} isWaiting />}>
        <KeptRoom name={section}>
          <piece.Content Frame={SettingsSection} />
        </KeptRoom>
      </AppPiece>
    )
  );
}
