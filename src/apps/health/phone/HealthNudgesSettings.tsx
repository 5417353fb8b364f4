/*
 * Shows the switch for one kind of nudge and asks for the notification permission when it is
 * needed. The switch is saved whether or not the permission is granted, so the two can differ, and
 * a button to ask again stays visible while they do not allow notifications. The permission lives
 * in the query cache, where the answer to a request replaces the value read before.
 */
import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Switch } from '#/ui/kit/Switch.tsx';
import { HealthTypeLabel } from '../HealthTypeLabel.tsx';
import styles from '../settingRows.module.css';
import { type HealthNudgeSettings, useHealthNudges } from './useHealthNudges.ts';

const nudgePermissionKey = ['health-nudge-permission'];

const nudgeTexts = {
  water: 'Nudge me at 12:00, 15:00 and 18:00 when I am behind',
  coffee: 'Ask me at 11:00 when no coffee is saved',
  episode: <HealthTypeLabel type="episode">Live symptoms and remedy follow-ups</HealthTypeLabel>,
};

/** The switch for one kind of nudge; only phones have any. */
export function HealthNudgesSettings({ kind }: { kind: keyof HealthNudgeSettings }) {
  const { healthNudges, notifications } = usePlatform();
  const { settings, change } = useHealthNudges();
  const cache = useQueryClient();
  // With a stale time of 0 a new mount reads the permission again, since it can be changed in the
  // phone's settings meanwhile.
  const { data: permission } = useQuery({
    queryKey: nudgePermissionKey,
    queryFn: () => notifications.permission(),
    enabled: healthNudges !== null,
    staleTime: 0,
  });
  const asking = useMutation({
    mutationFn: () => notifications.request(),
    // Writing the answer to the cache hides the button at once, without another read.
    onSuccess: (answer) => cache.setQueryData(nudgePermissionKey, answer),
  });
  // This return has to come after the hooks, which React needs in the same order on every render.
  if (!healthNudges) return null;

  const turn = (on: boolean) => {
    change({ ...settings, [kind]: on });
    // A permission that is still loading is undefined and also leads to a request. Turning a
    // switch off never asks.
    if (on && permission !== 'granted') asking.mutate();
  };
  return (
    <section className={styles.block}>
      {asking.isError && <Notice tone="error">Could not request notifications. Try again.</Notice>}
      <div className={styles.row}>
        <span className={styles.words}>{nudgeTexts[kind]}</span>
        <Switch label={`Nudge: ${kind}`} checked={settings[kind]} onChange={turn} />
      </div>
      {permission && permission !== 'granted' && (
        <div>
          <Button variant="ghost" size="sm" onClick={() => asking.mutate()}>
            Allow notifications
          </Button>
        </div>
      )}
    </section>
  );
}
