/*
 * Builds the header's user menu from the account, the profile, the theme and the device class. On
 * a phone the trigger shrinks to the avatar. The admin link and the server entry are left out, not
 * disabled, when the role or the platform doesn't offer them. The small components below call
 * their own hooks, so the menu passes them no data.
 */
import {
  ChevronDown,
  LogOut,
  type LucideIcon,
  Monitor,
  Moon,
  Server,
  Sun,
  UserRound,
} from 'lucide-react';
import { useAccount } from '#/api/account.ts';
import { useProfileQuery } from '#/api/iam.ts';
import { isAppVisible } from '#/ui/app/app.ts';
import { Menu, MenuChoices, MenuItem, MenuLink, MenuRule } from '#/ui/kit/Menu.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { type ThemePreference, useTheme } from '#/ui/theme/theme.ts';
import { adminApp } from '../../registry.ts';
import { useChangeServer } from '../../useChangeServer.ts';
import { UserAvatar, useUserDisplayName } from './UserAvatar.tsx';
import styles from './UserMenu.module.css';
import { useSignOut } from './useSignOut.ts';

/** The menu of the signed-in user, at the end of the header. */
export function UserMenu() {
  const phone = useDeviceClass() === 'mobile';
  const { data: account } = useAccount();
  // Falsy where there is no server to change, and the entry in the menu is then left out.
  const changeServer = useChangeServer();
  const signOut = useSignOut();
  const trigger = (
    <button type="button" className={styles.trigger} aria-label="User menu">
      <UserAvatar />
      {!phone && <NameAndChevron />}
    </button>
  );
  return (
    <Menu trigger={trigger} className={styles.menu}>
      <WhoIsSignedIn />
      <MenuLink to="/profile" icon={icon(UserRound)}>
        Profile & settings
      </MenuLink>
      {isAppVisible(adminApp, account?.role) && (
        <MenuLink to={adminApp.path} icon={icon(adminApp.icon)}>
          {adminApp.label}
        </MenuLink>
      )}
      <MenuRule />
      <AppearanceChoice />
      {changeServer && (
        <MenuItem icon={icon(Server)} onSelect={changeServer}>
          Change server
        </MenuItem>
      )}
      <MenuRule />
      <MenuItem danger icon={icon(LogOut)} onSelect={signOut}>
        Sign out
      </MenuItem>
    </Menu>
  );
}

function NameAndChevron() {
  return (
    <>
      <span className={styles.name}>{useUserDisplayName()}</span>
      <ChevronDown size={16} strokeWidth={1.75} aria-hidden="true" />
    </>
  );
}

function WhoIsSignedIn() {
  const { data: profile } = useProfileQuery();
  // Undefined until the profile has loaded. The address appears below the name only once it is
  // verified.
  const email = profile?.data.email;
  return (
    <div className={styles.who}>
      <UserAvatar size="lg" />
      <div>
        <strong>{useUserDisplayName()}</strong>
        {email?.verified && <span>{email.address}</span>}
      </div>
    </div>
  );
}

/**
 * The `Record` type demands an icon for each preference: a new one without an icon doesn't
 * compile.
 */
const themeIcons: Record<ThemePreference, LucideIcon> = {
  system: Monitor,
  default: Sun,
  dark: Moon,
};

function AppearanceChoice() {
  const { preference, switchTheme, availableThemes } = useTheme();
  // The id does two jobs: it is the value that `switchTheme` receives, and it picks the icon.
  const options = availableThemes.map(({ id, name }) => ({
    value: id,
    label: name,
    icon: icon(themeIcons[id]),
  }));
  return (
    <MenuChoices label="Appearance" value={preference} onChange={switchTheme} options={options} />
  );
}

/**
 * A constant may stand below its uses here, because they run at render, when the whole module has
 * been evaluated. The icons are hidden from screen readers, as each has a label beside it.
 */
const icon = (Icon: LucideIcon) => <Icon size={16} strokeWidth={1.75} aria-hidden="true" />;
