/*
 * Puts together the settings section of the app that surrounds the page, and renders nothing in a
 * browser. The platform decides what it holds: the login switch needs the desktop extras, while
 * the registered phone settings and the display details appear on Android only. The caller
 * supplies the frame, so the section can stand in different layouts.
 */
import type { ComponentType, ReactNode } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { AppPieces } from '#/ui/page/AppPiece.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useRegistry } from '../registry.ts';
import { AppVersionRows } from './AppVersionRows.tsx';
import { PhoneDisplayLine } from './PhoneDisplayLine.tsx';
import { StartAtLoginSwitch } from './StartAtLoginSwitch.tsx';

interface SectionFrameProps {
  section: 'app';
  label: string;
  children: ReactNode;
}

/** The settings of the app around the page: its versions, its start and its reminders. */
export function ThisAppSettings({ Frame }: { Frame: ComponentType<SectionFrameProps> }) {
  const { info, desktop } = usePlatform();
  const { phoneSettings } = useRegistry();
  // This return must stay below the hooks, which React needs in the same order at every render.
  if (info.shell === 'web') return null;
  const onAndroid = info.shell === 'android';
  // The keyring notice tests for `false` exactly, so an undefined value, as without desktop
  // extras, shows nothing.
  return (
    <Frame section="app" label={onAndroid ? 'This phone' : 'This app'}>
      <SectionCard flush>
        {desktop && <StartAtLoginSwitch autostart={desktop.autostart} />}
        <AppVersionRows />
        {onAndroid && <AppPieces pieces={phoneSettings} />}
        {onAndroid && <PhoneDisplayLine />}
      </SectionCard>
      {desktop?.secretsEncrypted === false && (
        <Notice tone="info">No keyring found; the sign-in is stored without encryption.</Notice>
      )}
    </Frame>
  );
}
