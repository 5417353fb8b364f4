/*
 * Defines the sections of the profile page and works out which of them to offer. One fixed list
 * holds their order and texts; `listProfileSections` filters it by plain options, and the hook
 * `useProfileSections` fills these options from the platform and the registry. Keeping the two
 * apart lets the selection be tested without React.
 */
import {
  Bell,
  Heart,
  type LucideIcon,
  Mail,
  MonitorSmartphone,
  Palette,
  ShoppingBag,
  UserRound,
} from 'lucide-react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { useRegistry } from '../registry.ts';

/**
 * A new id also needs an entry in `profileSections`. The types don't enforce this, and
 * `getProfileSection` throws for an id without one.
 */
export type ProfileSectionId =
  | 'profile'
  | 'account'
  | 'appearance'
  | 'notifications'
  | 'app'
  | 'health'
  | 'shopping'
  | 'devices';

export interface ProfileSection {
  id: ProfileSectionId;
  label: string;
  caption: string;
  icon: LucideIcon;
}

/** All sections, in the order in which they are listed and shown. */
export const profileSections: readonly ProfileSection[] = [
  {
    id: 'profile',
    label: 'Profile',
    caption: 'Shown in the avatar menu and wherever Ostrel shows who you are.',
    icon: UserRound,
  },
  { id: 'account', label: 'Account', caption: 'How you sign in.', icon: Mail },
  {
    id: 'appearance',
    label: 'Appearance',
    caption: 'Applies to this device only.',
    icon: Palette,
  },
  {
    id: 'notifications',
    label: 'Notifications',
    caption: 'Notifications on this device and email copies of inbox messages.',
    icon: Bell,
  },
  {
    id: 'app',
    label: 'This app',
    caption: 'Settings and updates for this app.',
    icon: MonitorSmartphone,
  },
  {
    id: 'health',
    label: 'Health',
    caption: 'Symptoms, trackers, watch access and nudges.',
    icon: Heart,
  },
  {
    id: 'shopping',
    label: 'Shopping',
    caption: 'Sizes, shops, brands and things you own.',
    icon: ShoppingBag,
  },
  {
    id: 'devices',
    label: 'Devices',
    caption: "Where you're signed in.",
    icon: MonitorSmartphone,
  },
];

/**
 * Accepts any string and throws if no section has this id. It searches the whole list, so it also
 * finds sections that the current shell doesn't offer.
 */
export function getProfileSection(id: string): ProfileSection {
  const section = profileSections.find((one) => one.id === id);
  if (!section) throw new Error(`Unknown profile section ${id}`);
  return section;
}

interface OfferedSections {
  /** Whether the page runs in a desktop or phone app. */
  shown: boolean;
  /**
   * Only changes the label of the 'app' section, so it has no effect while `shown` is false.
   */
  phone: boolean;
  /** The sections provided by apps. */
  fromApps: readonly string[];
}

/**
 * The apps decide whether a section is listed, not where. An id in `fromApps` that has no entry in
 * `profileSections` adds nothing.
 */
export function listProfileSections({ shown, phone, fromApps }: OfferedSections): ProfileSection[] {
  return profileSections
    .filter(({ id }) => {
      if (id === 'app') return shown;
      // The sections that depend on an app are named here. Another one must be added to this
      // condition, or it is listed even without its app.
      return (id !== 'health' && id !== 'shopping') || fromApps.includes(id);
    })
    .map((one) => (one.id === 'app' && phone ? { ...one, label: 'This phone' } : one));
}

/** The sections available in this shell with its apps. */
export function useProfileSections(): ProfileSection[] {
  const { shell } = usePlatform().info;
  const fromApps = useRegistry().profileSections.map(({ section }) => section);
  return listProfileSections({ shown: shell !== 'web', phone: shell === 'android', fromApps });
}

/** On a phone, each section has its own page; elsewhere it is an anchor on the long page. */
export function profileSectionPath(id: ProfileSectionId, phone: boolean): string {
  // For 'health', this gives /profile/health on a phone and /profile#health elsewhere.
  return phone ? `/profile/${id}` : `/profile#${id}`;
}
