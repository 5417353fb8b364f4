import { useEffect, useRef, useState } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { safeAreaInsets } from '../layout/safeAreaInsets.ts';
import styles from './thisApp.module.css';

const sides = ['top', 'right', 'bottom', 'left'] as const;

/** Details that help to interpret a user's screenshot: the system, its web view and the screen insets. */
export function PhoneDisplayLine() {
  const { androidVersion, webViewVersion } = usePlatform().info.phoneDisplay ?? {};
  const probe = useRef<HTMLElement>(null);
  const [insets, setInsets] = useState('');

  useEffect(() => {
    const read = () => {
      if (!probe.current) return;
      const padding = getComputedStyle(probe.current);
      setInsets(
        sides.map((side) => `${side} ${padding.getPropertyValue(`padding-${side}`)}`).join(', '),
      );
    };
    read();
    // The shell sets its insets as CSS variables on the root element.
    const rootStyle = new MutationObserver(read);
    rootStyle.observe(document.documentElement, { attributeFilter: ['style'] });
    window.addEventListener('resize', read);
    return () => {
      rootStyle.disconnect();
      window.removeEventListener('resize', read);
    };
  }, []);

  return (
    <p className={styles.display}>
      <i
        ref={probe}
        className={styles.insetProbe}
        style={{ padding: sides.map((side) => safeAreaInsets[side]).join(' ') }}
      />
      Android {androidVersion ?? 'Unknown'} · WebView {webViewVersion ?? 'Unknown'} · Insets:{' '}
      {insets}
    </p>
  );
}
