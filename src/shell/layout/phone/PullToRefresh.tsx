import { useQueryClient } from '@tanstack/react-query';
import { RefreshCw } from 'lucide-react';
import { type RefObject, useEffect, useState } from 'react';
import { useLocation } from 'react-router';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { useRegistry } from '../../registry.ts';
import styles from './PullToRefresh.module.css';
import { attachPullGesture, pullTrigger } from './pullGesture.ts';
import { useTextEntryFocus } from './textEntryFocus.ts';

/** In ms, so that even an instant refresh is visible. */
const shortestRefresh = 500;

/** Refetches everything on screen when the user pulls the page down from its top. */
export function PullToRefresh({ column }: { column: RefObject<HTMLElement | null> }) {
  const enabled = usePullToRefreshEnabled();
  const queryCache = useQueryClient();
  const [distance, setDistance] = useState(0);
  const [refreshing, setRefreshing] = useState(false);

  useEffect(() => {
    if (!enabled || refreshing || !column.current) return;
    const refresh = async () => {
      setRefreshing(true);
      const shownLongEnough = new Promise((done) => setTimeout(done, shortestRefresh));
      await Promise.allSettled([queryCache.invalidateQueries(), shownLongEnough]);
      setRefreshing(false);
    };
    return attachPullGesture(column.current, {
      onPull: setDistance,
      onCancel: () => setDistance(0),
      onRelease: (released) => {
        setDistance(0);
        if (released >= pullTrigger) refresh();
      },
    });
  }, [enabled, refreshing, column, queryCache]);

  const shown = refreshing ? pullTrigger : distance;
  const progress = shown / pullTrigger;
  return (
    <>
      <div
        className={styles.indicator}
        data-pulling={distance > 0 || undefined}
        data-refreshing={refreshing || undefined}
        style={{
          visibility: shown > 0 ? 'visible' : 'hidden',
          transform: `translate(-50%, ${shown}px)`,
        }}
        aria-hidden="true"
      >
        <RefreshCw
          size={20}
          style={{ opacity: Math.min(progress, 1), rotate: `${progress * 270}deg` }}
        />
      </div>
      <span role="status" className="visuallyHidden">
        {refreshing && 'Refreshing…'}
      </span>
    </>
  );
}

/** Only in the phone shell, and not where a refetch could interfere with something being edited. */
function usePullToRefreshEnabled(): boolean {
  const inPhoneShell = usePlatform().info.shell === 'android';
  const { pathname, search } = useLocation();
  const { isAppFocused, appForPath } = useRegistry();
  const typing = useTextEntryFocus(inPhoneShell);
  return (
    inPhoneShell &&
    !typing &&
    !isAppFocused(pathname, search) &&
    !/\/(new|edit)\/?$/.test(pathname) &&
    !appForPath(pathname)?.refusesPull?.(pathname)
  );
}
