import { useEffect, useRef, useState } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { safeAreaInsets } from '../layout/safeAreaInsets.ts';
import styles from './thisApp.module.css';

const sides = ['top', 'right', 'bottom', 'left'] as const;

/** What helps to understand a picture of the screen: the system, its web view and the screen's edges. */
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
    // The shell sets its own insets as style variables of the root.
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
