/*
 * Joins the reminder settings of one symptom to the phone's own service: reading and picking the
 * sound, previewing, sending a sample and pinning a widget. The requests to the service share one
 * `failure` text, and those started by the user go through `attempt`, which clears it first.
 * Without a phone service they do nothing.
 */
import { useEffect, useState } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { FlareLevel, FlarePhoneService } from '#/platform/phoneServices.ts';
import { defaultHealthNudges, useHealthNudges } from '../../phone/useHealthNudges.ts';
import type { FlareReminders, Symptom } from '../../records.ts';

/** The reminders page's requests to the phone, and their results. */
export function useFlarePhone(symptom: Symptom, { level, vibrate }: FlareReminders) {
  const { flarePhone, notifications, info } = usePlatform();
  const nudges = useHealthNudges();
  const [failure, setFailure] = useState<string>();
  const [soundName, setSoundName] = useState<string>();
  const [turnedNudgesOn, setTurnedNudgesOn] = useState(false);
  const [askedToPin, setAskedToPin] = useState(false);
  const symptomUuid = symptom.uuid;
  const context = { symptomUuid, level, vibrate };

  // Runs again for another symptom or service, since the sound is asked for by symptom.
  useEffect(() => {
    flarePhone?.sound({ symptomUuid }).then(
      ({ name }) => setSoundName(name),
      () => setFailure('Could not read the phone sound.'),
    );
  }, [flarePhone, symptomUuid]);

  // Turns a rejection into the `failure` text and does not reject itself, so callers need not
  // await it. The message of the caught error is dropped.
  async function attempt(work: (phone: FlarePhoneService) => Promise<unknown>): Promise<void> {
    setFailure(undefined);
    try {
      if (flarePhone) await work(flarePhone);
    } catch {
      setFailure('Could not use the phone reminder. Try again.');
    }
  }
  const isAllowed = async () => (await notifications.request()) === 'granted';

  return {
    hasService: Boolean(flarePhone),
    needsUpdate: !flarePhone && info.shell === 'android',
    failure,
    soundName,
    turnedNudgesOn,
    askedToPin,

    /** Calls `save`, unless reminders are being turned on and this phone may not show them. */
    switchTo(enabled: boolean, save: () => void) {
      // Turning reminders off needs no permission, and without a phone service there is none to
      // ask for, so both save at once.
      if (!enabled || !flarePhone) {
        setFailure(undefined);
        return save();
      }
      attempt(async () => {
        // Returns instead of throwing, as a throw would replace this text with the general one.
        // `save` is then not called.
        if (!(await isAllowed())) return setFailure('Allow notifications on this phone first.');
        // The phone never rings for Health while all its nudges are off.
        if (!Object.values(nudges.settings).includes(true)) {
          nudges.change(defaultHealthNudges);
          setTurnedNudgesOn(true);
        }
        // Comes last, after the permission was granted, so a refusal leaves the setting as it was.
        save();
      });
    },
    // This `level` is the one being tried out, and it overrides the saved one in `context`.
    preview: (level: FlareLevel) => attempt((phone) => phone.preview({ ...context, level })),
    pickSound: () => attempt(async (phone) => setSoundName((await phone.pickSound(context)).name)),
    sendSample: () =>
      attempt(async (phone) => {
        // Thrown to reach the catch in `attempt`: the user sees its general text, not this one.
        if (!(await isAllowed())) throw new Error('Notifications are not allowed.');
        await phone.sample({ ...context, name: symptom.name });
      }),
    pinWidget: () => attempt((phone) => phone.pinWidget(context).then(() => setAskedToPin(true))),
  };
}
