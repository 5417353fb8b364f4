/*
 * Shows how medicine reminders behave, in two independent parts. The first concerns this phone and
 * needs the platform's reminder service; without one, a notice says where reminders can be had.
 * The second edits the stored settings and appears on every platform once they have loaded. Each
 * of its fields sends just its own part through one shared `save`.
 */
import { AlarmClock, Bell, ChevronRight } from 'lucide-react';
import { editTo } from '#/api/merging.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { MedicineReminderService } from '#/platform/phoneServices.ts';
import { CommitOnBlurInput } from '#/ui/fields/CommitOnBlurInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageSummary } from '#/ui/page/PageSummary.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import { useMedicineSettings, useMedicineSettingsChanges } from '../client.ts';
import { trailTo } from '../paths.ts';
import type { MedicineSettings } from '../records.ts';
import rows from '../rows.module.css';
import { SwitchRow } from '../SwitchRow.tsx';
import styles from './reminders.module.css';
import { SnoozeStepsEditor } from './SnoozeStepsEditor.tsx';
import { ThisPhoneSection } from './ThisPhoneSection.tsx';

export function MedicineRemindersPage() {
  // `service` decides between the phone section and the notice. The Android shell can lack it too,
  // and the notice then asks for an update instead of pointing to the app.
  const { medicineReminders: service, info } = usePlatform();
  return (
    <PageFrame narrow breadcrumbs={trailTo('Reminders')}>
      {service ? (
        <>
          <PageSummary summary="This phone rings; other devices only show the list." />
          <ThisPhoneSection service={service} />
        </>
      ) : (
        <Notice tone="info">
          {info.shell === 'android'
            ? 'Update the Ostrel app to get reminders on this phone.'
            : 'Reminders ring on the phone. Turn them on in the Ostrel app for Android.'}
        </Notice>
      )}
      <Loaded
        read={useMedicineSettings()}
        loading="Loading reminder settings…"
        failed="Could not load the reminder settings. Try again."
        canRetry
      >
        {(stored) => <ReminderSettings stored={stored} />}
      </Loaded>
    </PageFrame>
  );
}

/**
 * Used for both the hint and the input's `maxLength`, so the words and the actual limit cannot
 * drift apart.
 */
const longestSentence = 140;

/**
 * Every field reads from `shown`, not from `stored`, which only feeds the hook. A new field should
 * do the same, or it would differ from its neighbours in what it displays and what its edit starts
 * from.
 */
function ReminderSettings({ stored }: { stored: MedicineSettings }) {
  // May be missing here as well, since the settings can be edited on a device that does not ring.
  // The sound rows are then left out.
  const service = usePlatform().medicineReminders;
  const changes = useMedicineSettingsChanges(stored);
  const { shown } = changes;
  // The edit is built from `shown` and the one changed part, so it starts from what the user sees
  // at that moment. Turning off the names, for example, passes `{ show_names: false }` as the
  // part.
  const save = (part: Partial<MedicineSettings>) => changes.mutate(editTo(shown, part));
  // Without the service the card holds nothing but the alarm sentence, so "Sounds" would not fit.
  const soundsTitle = service ? 'Sounds' : 'Alarm';
  // One failure message at the top serves all the cards, because they all save through the same
  // `changes`.
  return (
    <>
      <HealthSaveFailure stays saving={changes.failures} />
      <SectionCard label="Snooze" title="Snooze">
        <SnoozeStepsEditor
          steps={shown.snooze_steps}
          onChange={(snooze_steps) => save({ snooze_steps })}
        />
      </SectionCard>
      <SectionCard label={soundsTitle} title={soundsTitle}>
        {service && <SoundRows service={service} />}
        <FormField
          label="Alarm sentence"
          hint={`Shown on last and critical calls. Up to ${longestSentence} characters.`}
        >
          <CommitOnBlurInput
            maxLength={longestSentence}
            value={shown.alarm_sentence}
            onCommit={(alarm_sentence) => save({ alarm_sentence })}
          />
        </FormField>
      </SectionCard>
      <SectionCard label="Running low" title="Running low">
        <div className={rows.row}>
          <span className={rows.words}>
            <span className={rows.name}>Tell me at</span>
            <span className={rows.note}>Each medicine sets how early it warns</span>
          </span>
          <div className={styles.time}>
            <CommitOnBlurInput
              type="time"
              required
              aria-label="Running-low time"
              value={shown.low_stock_time}
              onCommit={(low_stock_time) => save({ low_stock_time })}
            />
          </div>
        </div>
      </SectionCard>
      <SectionCard label="Lock screen" title="Lock screen">
        <SwitchRow
          label="Show medicine names"
          note="Off: the lock screen and the watch hide the names"
          checked={shown.show_names}
          onChange={(show_names) => save({ show_names })}
        />
      </SectionCard>
    </>
  );
}

/**
 * `sound` is both the row's key and the argument for the phone's settings call. `as const` keeps
 * the two values as literal types; otherwise they would widen to `string`.
 */
const sounds = [
  { sound: 'reminder', name: 'Reminder sound', Icon: Bell },
  { sound: 'alarm', name: 'Last and critical call sound', Icon: AlarmClock },
] as const;

/**
 * The sounds are not part of `MedicineSettings`: a press opens the phone's own settings and
 * nothing is saved here. The empty catch keeps a failed opening from becoming an unhandled
 * rejection, and the row can be pressed again.
 */
function SoundRows({ service }: { service: MedicineReminderService }) {
  return (
    <ul className={rows.list}>
      {sounds.map(({ sound, name, Icon }) => (
        <li key={sound}>
          <button
            type="button"
            className={rows.pressable}
            onClick={() => service.openSoundSettings(sound).catch(() => {})}
          >
            <Icon size={18} strokeWidth={1.75} aria-hidden="true" />
            <span className={rows.words}>
              <span className={rows.name}>{name}</span>
            </span>
            <ChevronRight size={16} aria-hidden="true" />
          </button>
        </li>
      ))}
    </ul>
  );
}
