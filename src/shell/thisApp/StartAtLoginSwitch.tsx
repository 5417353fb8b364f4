/*
 * Shows and changes whether the desktop app starts at login. A query reads the setting from the
 * shell and a mutation writes it; both use one cache entry, so a successful change shows without
 * reading again. While a change is under way, the switch shows the requested value, and after a
 * failure it falls back to the cached one.
 */
import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { errorText } from '#/api/ApiError.ts';
import type { DesktopExtras } from '#/platform/platform.ts';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Switch } from '#/ui/kit/Switch.tsx';
import { SettingRow } from '../profile/SettingRow.tsx';
import styles from './thisApp.module.css';

const startAtLoginKey = ['start-at-login'];

export function StartAtLoginSwitch({ autostart }: { autostart: DesktopExtras['autostart'] }) {
  const queryCache = useQueryClient();
  // With `staleTime` 0, the setting is read again when the row is mounted anew. If the first read
  // fails, `data` stays undefined and the switch stays disabled.
  const setting = useQuery({
    queryKey: startAtLoginKey,
    queryFn: autostart.get,
    staleTime: 0,
    retry: false,
  });
  const change = useMutation({
    mutationFn: autostart.set,
    onSuccess: (_, on) => queryCache.setQueryData(startAtLoginKey, on),
  });
  // The error of a change hides that of loading, since it answers what the user did last.
  const failure = change.error
    ? errorText(change.error, 'Could not change start at login.')
    : setting.error && errorText(setting.error, 'Could not load start at login.');

  return (
    <>
      {failure && (
        <Notice tone="error" className={styles.inset}>
          {failure}
        </Notice>
      )}
      <SettingRow
        title="Start Ostrel at login"
        line={
          setting.isPending ? (
            // Replaces the line, so that the rows below don't move when the shell answers a moment later.
            <span role="status">Loading app settings…</span>
          ) : (
            'Start in the tray without opening a window.'
          )
        }
      >
        <Switch
          label="Start Ostrel at login"
          checked={(change.isPending ? change.variables : setting.data) ?? false}
          disabled={setting.data === undefined || change.isPending}
          onChange={(on) => change.mutate(on)}
        />
      </SettingRow>
    </>
  );
}
