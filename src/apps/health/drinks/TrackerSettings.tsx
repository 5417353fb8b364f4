/*
 * Lets the user switch each health tracker on or off. The settings are loaded first, and the
 * switches then draw and edit the `shown` copy from `useSettingsChanges`, so a press is visible
 * before it is saved.
 */
import { Switch } from '#/ui/kit/Switch.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useHealthSettings } from '../client.ts';
import { HealthSaveFailure } from '../HealthSaveFailure.tsx';
import { HealthTypeLabel } from '../HealthTypeLabel.tsx';
import type { HealthSettings } from '../records.ts';
import styles from '../settingRows.module.css';
import { useSettingsChanges } from './client.ts';

/**
 * The first of each pair is the key in `settings.trackers`, the second its label. `as const` keeps
 * the keys literal, so they can index that object.
 */
const trackers = [
  ['water', 'Water'],
  ['coffee', 'Coffee'],
  ['sleep', 'Sleep'],
] as const;

export function TrackerSettings() {
  const read = useHealthSettings();
  return (
    <section className={styles.block} aria-label="Trackers">
      <h3>Trackers</h3>
      <Loaded read={read} loading="Loading trackers…" failed="Could not load trackers.">
        {(settings) => <TrackerSwitches settings={settings} />}
      </Loaded>
    </section>
  );
}

function TrackerSwitches({ settings }: { settings: HealthSettings }) {
  const changes = useSettingsChanges(settings);
  // A change sends the whole `trackers` object, so it is built from `shown` and not from
  // `settings`: a second quick press must carry the first.
  const { shown, change } = changes;
  return (
    <>
      {trackers.map(([tracker, label]) => (
        <div key={tracker} className={styles.row}>
          <span className={styles.words}>
            <HealthTypeLabel type={tracker}>{label}</HealthTypeLabel>
          </span>
          <Switch
            label={`Show ${label}`}
            checked={shown.trackers[tracker]}
            onChange={(on) => change({ trackers: { ...shown.trackers, [tracker]: on } })}
          />
        </div>
      ))}
      <HealthSaveFailure saving={changes} again={changes.again} />
    </>
  );
}
