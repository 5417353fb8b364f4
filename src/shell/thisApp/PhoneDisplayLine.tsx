import { useEffect, useRef, useState } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import styles from './thisApp.module.css';

/** What helps to understand a picture of the screen: the system, its web view and the screen's edges. */
export function PhoneDisplayLine() {
  const { androidVersion, webViewVersion } = usePlatform().info.phoneDisplay ?? {};
  const probe = useRef<HTMLElement>(null);
  const [insets, setInsets] = useState('');

  useEffect(() => {
    const read = () => {
      if (!probe.current) return;
      const { paddingTop, paddingRight, paddingBottom, paddingLeft } = getComputedStyle(
        probe.current,
      );
      setInsets(
        `top ${paddingTop}, right ${paddingRight}, bottom ${paddingBottom}, left ${paddingLeft}`,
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
      <i ref={probe} className={styles.insetProbe} />
      Android {androidVersion ?? 'Unknown'} · WebView {webViewVersion ?? 'Unknown'} · Insets:{' '}
      {insets}
    </p>
  );
}
