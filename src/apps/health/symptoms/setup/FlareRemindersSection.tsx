/*
 * Edits the flare reminder settings and offers what the phone itself can do with them, such as
 * previews, a sample and a widget. The settings belong to the caller and come back through
 * onChange, while useFlarePhone supplies the device's state and actions. The two meet at the main
 * switch, which goes through the phone before the setting changes. Below the settings, ComingUp
 * lists the reminders that follow from the symptom and the current values.
 */
import { Play } from 'lucide-react';
import { weekdayOf, weekdayShortNames } from '#/ui/dates/calendar.ts';
import { formatClockTime, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import type { FlareReminders, Symptom } from '../../records.ts';
import { flareReminderLevels } from '../records.ts';
import look from '../symptoms.module.css';
import { useComingReminders } from './client.ts';
import { ClockBox, SwitchRow } from './settingRows.tsx';
import styles from './setup.module.css';
import { useFlarePhone } from './useFlarePhone.ts';

export interface FlareRemindersSectionProps {
  symptom: Symptom;
  /**
   * The settings as they are now, which may differ from those in the symptom, so the controls read
   * this and not symptom.flare_reminders.
   */
  value: FlareReminders;
  /**
   * Receives complete settings, not just the changed field.
   */
  onChange: (value: FlareReminders) => void;
}

/** How the phone reminds the user of treatments during an episode. It can be set on any device. */
export function FlareRemindersSection({ symptom, value, onChange }: FlareRemindersSectionProps) {
  // The main switch passes its change to phone.switchTo as a callback, so the setting is altered
  // when the hook calls it and not directly by the tap. The other controls that alter settings
  // call change themselves and don't wait for the phone.
  const phone = useFlarePhone(symptom, value);
  // Lays the changed fields over the current value, so { vibrate: true } keeps the level and the
  // quiet hours.
  const change = (fields: Partial<FlareReminders>) => onChange({ ...value, ...fields });
  // Without the phone's service, the previews, the choice of sound and the sample are disabled and
  // the widget button is left out. The switches, loudness and quiet hours stay usable, which is
  // what lets another device set them. The radio buttons share one name, so the browser treats
  // them as a single group, and value.level decides which is checked.
  return (
    <>
      <div className={look.rows}>
        <SwitchRow
          label={`Remind me while a ${symptom.episode_word} lasts`}
          checked={value.enabled}
          onChange={(enabled) => phone.switchTo(enabled, () => change({ enabled }))}
        />
        <div role="radiogroup" aria-label="How loud">
          {flareReminderLevels.map(({ value: level, name, description }) => (
            <div key={level} className={look.row}>
              <label className={styles.level}>
                <input
                  type="radio"
                  name="flare-level"
                  checked={value.level === level}
                  onChange={() => change({ level })}
                />
                <span className={look.words}>
                  {name} <span className={look.quiet}>{description}</span>
                </span>
              </label>
              <IconButton
                label={`Preview ${name}`}
                disabled={!phone.hasService}
                onClick={() => phone.preview(level)}
              >
                <Play size={16} aria-hidden="true" />
              </IconButton>
            </div>
          ))}
        </div>
        <button
          type="button"
          className={look.row}
          disabled={!phone.hasService}
          onClick={phone.pickSound}
        >
          <span className={look.words}>Sound</span>{' '}
          <span className={look.quiet}>{phone.soundName ?? 'On your phone'}</span>
        </button>
        <SwitchRow
          label="Vibrate"
          checked={value.vibrate}
          onChange={(vibrate) => change({ vibrate })}
        />
        <div className={look.row}>
          <span className={look.words}>Not between</span>
          <ClockBox
            label="Quiet hours start"
            value={value.quiet_from}
            onCommit={(quiet_from) => change({ quiet_from })}
          />
          –
          <ClockBox
            label="Quiet hours end"
            value={value.quiet_to}
            onCommit={(quiet_to) => change({ quiet_to })}
          />
        </div>
        <SwitchRow
          label="Ask again an hour later"
          checked={value.ask_again}
          onChange={(ask_again) => change({ ask_again })}
        />
      </div>
      <Button
        variant="ghost"
        size="sm"
        className={look.atStart}
        disabled={!phone.hasService}
        onClick={phone.sendSample}
      >
        Send me one now
      </Button>
      {phone.turnedNudgesOn && (
        <Notice tone="info">
          Health nudges are now on for this phone. Medicine reminders stay as they are.
        </Notice>
      )}
      {phone.needsUpdate && (
        <Notice tone="info">Update the Android app to use flare reminders on this phone.</Notice>
      )}
      {phone.failure && <Notice tone="error">{phone.failure}</Notice>}
      <ComingUp symptomUuid={symptom.uuid} settings={value} />
      {phone.hasService && (
        <Button variant="ghost" size="sm" className={look.atStart} onClick={phone.pinWidget}>
          Put these on your home screen
        </Button>
      )}
      {phone.askedToPin && (
        <Notice tone="info">Long-press the home screen, Widgets, Ostrel, Flares.</Notice>
      )}
    </>
  );
}

/**
 * Takes the edited settings along with the symptom's uuid, so the hook is asked about the values
 * on screen.
 */
function ComingUp({ symptomUuid, settings }: { symptomUuid: string; settings: FlareReminders }) {
  const coming = useComingReminders(symptomUuid, settings);
  // Both this and the day of a reminder come from toIsoDate, so they can be compared as plain
  // strings.
  const today = toIsoDate(useNow());
  // Days other than today get a short weekday name without a date.
  const dayName = (day: string) => (day === today ? 'Today' : weekdayShortNames[weekdayOf(day)]);
  // An empty list that has arrived gives "Nothing coming up". While data is still undefined, the
  // comparison with 0 fails and an empty list is drawn, so the text doesn't claim anything too
  // early. After an error, reminders loaded before stay visible under the message, and isFirst
  // tells the message whether there are none to show.
  return (
    <Panel name="Coming up" framed={false}>
      {coming.isError && (
        <ReadFailure isFirst={!coming.data}>Could not load upcoming reminders.</ReadFailure>
      )}
      {coming.data?.length === 0 ? (
        <p className={look.quiet}>Nothing coming up</p>
      ) : (
        <ul className={look.rows}>
          {coming.data?.map(({ id, at, items }) => (
            <li key={id} className={look.row}>
              <span className={classes(look.quiet, styles.when)}>
                {dayName(toIsoDate(at))} {formatClockTime(at)}
              </span>
              <span className={look.words}>{items.map((item) => item.name).join(', ')}</span>
            </li>
          ))}
        </ul>
      )}
    </Panel>
  );
}
