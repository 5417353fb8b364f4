import { ChevronRight, CircleAlert } from 'lucide-react';
import type { HealthDataKind } from '#/platform/phoneServices.ts';
import { classes } from '#/ui/kit/classes.ts';
import callout from '#/ui/page/CalloutLink.module.css';
import { useWatchReader } from './useWatchReader.ts';
import styles from './watch.module.css';

/** Shown on a phone that may read other kinds but not this one. For none at all there is the banner. */
export function WatchPermissionPrompt({ kind }: { kind: HealthDataKind }) {
  const { store, state, enabled } = useWatchReader();
  if (!enabled || state.allowed.length === 0 || state.allowed.includes(kind)) return null;
  return (
    <button
      type="button"
      className={classes(callout.callout, styles.banner)}
      onClick={store.openSettings}
    >
      <CircleAlert size={16} aria-hidden="true" />
      <span className={styles.message}>
        Ostrel may not read {kind === 'heartRate' ? 'heart rate' : kind}
      </span>{' '}
      <strong className={callout.action}>Allow</strong>
      <ChevronRight size={16} aria-hidden="true" />
    </button>
  );
}
