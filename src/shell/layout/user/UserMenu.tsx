import { Menu } from '@base-ui/react/menu';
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
import { useRef } from 'react';
import { useNavigate } from 'react-router';
import { useAccount } from '#/api/account.ts';
import { useProfileQuery } from '#/api/iam.ts';
import { isAppVisible } from '#/ui/app/app.ts';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { type ThemePreference, useTheme } from '#/ui/theme/theme.ts';
import { adminApp } from '../../registry.ts';
import { useChangeServer } from '../../useChangeServer.ts';
import { UserAvatar, useUserDisplayName } from './UserAvatar.tsx';
import styles from './UserMenu.module.css';
import { useSignOut } from './useSignOut.ts';

/** What concerns the signed-in person, at the header's end. */
export function UserMenu() {
  const phone = useDeviceClass() === 'mobile';
  const name = useUserDisplayName();
  // Within the header, so that it belongs to a landmark of the page.
  const place = useRef<HTMLDivElement>(null);
  return (
    <Menu.Root>
      <Menu.Trigger className={styles.trigger} aria-label="User menu">
        <UserAvatar />
        {!phone && (
          <>
            <span className={styles.triggerName}>{name}</span>
            <ChevronDown size={16} strokeWidth={1.75} aria-hidden="true" />
          </>
        )}
      </Menu.Trigger>
      <div ref={place} />
      <Menu.Portal container={place}>
        <Menu.Positioner align="end" sideOffset={8} className={styles.positioner}>
          <Menu.Popup className={styles.menu}>
            <UserMenuItems />
          </Menu.Popup>
        </Menu.Positioner>
      </Menu.Portal>
    </Menu.Root>
  );
}

function UserMenuItems() {
  const navigate = useNavigate();
  const { data: account } = useAccount();
  const changeServer = useChangeServer();
  const signOut = useSignOut();
  return (
    <>
      <WhoIsSignedIn />
      <MenuItem icon={UserRound} label="Profile & settings" onClick={() => navigate('/profile')} />
      {isAppVisible(adminApp, account?.role) && (
        <MenuItem
          icon={adminApp.icon}
          label={adminApp.label}
          onClick={() => navigate(adminApp.path)}
        />
      )}
      <Menu.Separator className={styles.separator} />
      <AppearanceChoice />
      {changeServer && <MenuItem icon={Server} label="Change server" onClick={changeServer} />}
      <Menu.Separator className={styles.separator} />
      <MenuItem icon={LogOut} label="Sign out" danger onClick={signOut} />
    </>
  );
}

function WhoIsSignedIn() {
  const { data: profile } = useProfileQuery();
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

const themeIcons: Record<ThemePreference, LucideIcon> = {
  system: Monitor,
  default: Sun,
  dark: Moon,
};

function AppearanceChoice() {
  const { preference, switchTheme, availableThemes } = useTheme();
  return (
    <Menu.RadioGroup aria-label="Appearance" value={preference} onValueChange={switchTheme}>
      {availableThemes.map(({ id, name }) => {
        const Icon = themeIcons[id];
        return (
          <Menu.RadioItem key={id} value={id} className={styles.item}>
            <Icon size={16} strokeWidth={1.75} aria-hidden="true" />
            <span>{name}</span>
            <Menu.RadioItemIndicator className={styles.check}>✓</Menu.RadioItemIndicator>
          </Menu.RadioItem>
        );
      })}
    </Menu.RadioGroup>
  );
}

interface MenuItemProps {
  icon: LucideIcon;
  label: string;
  danger?: boolean;
  onClick: () => void;
}

function MenuItem({ icon: Icon, label, danger, onClick }: MenuItemProps) {
  return (
    <Menu.Item className={styles.item} data-danger={danger || undefined} onClick={onClick}>
      <Icon size={16} strokeWidth={1.75} aria-hidden="true" />
      <span>{label}</span>
    </Menu.Item>
  );
}
