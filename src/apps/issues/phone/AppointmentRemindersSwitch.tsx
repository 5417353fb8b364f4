/*
 * Shows the switch for appointment reminders, with hints about what may keep them from arriving on
 * time. The outer component checks that the platform has the service, so that the inner one can
 * call its hooks with a service that is surely there. The status is read again when the screen
 * becomes visible, as the user may have changed permissions in the phone's settings.
 */
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { AppointmentReminderService } from '#/platform/phoneServices.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Switch } from '#/ui/kit/Switch.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { useWhenVisible } from '#/ui/page/useWhenVisible.ts';
import { useAppointmentReminders } from './client.ts';
import styles from './phone.module.css';

export function AppointmentRemindersSwitch() {
  const service = usePlatform().appointmentReminders;
  return service && <RemindersRows service={service} />;
}

function RemindersRows({ service }: { service: AppointmentReminderService }) {
  const { notifications } = usePlatform();
  const { status, isOn, change } = useAppointmentReminders(service);
  useWhenVisible(status.refetch);
  // Hints appear only while the reminders are on for this account. Otherwise missing permissions
  // and failed syncs don't matter to the user.
  const hints = isOn ? status.data : undefined;
  // The phone can be asked directly only while the permission is still at `prompt`. In other
  // states the way leads through the settings. A failure of either is swallowed, because the
  // status read afterwards shows what really holds.
  const allow = async () => {
    await (hints?.notifications === 'prompt'
      ? notifications.request()
      : service.openSettings()
    ).catch(() => {});
    await status.refetch();
  };
  // While a change is running, the switch shows the requested value from `change.variables`
  // instead of the old status, and it can't be pressed again. It is also disabled until a first
  // status has been read.
  return (
    <div className={rows.sectionRow}>
      <SaveFailure saving={change} error={status.error} className={styles.whole}>
        Could not change appointment reminders.
      </SaveFailure>
      <div className={rows.sectionRowMain}>
        <span className={rows.sectionRowTitle}>Appointment reminders</span>
        <span className={rows.sectionRowMeta}>
          Reminders and the Next two weeks widget on this phone.
        </span>
      </div>
      <Switch
        label="Appointment reminders"
        checked={change.isPending ? change.variables : isOn}
        disabled={!status.data || change.isPending}
        onChange={(on) => change.mutate(on)}
      />
      {hints && hints.notifications !== 'granted' && (
        <div className={styles.permission}>
          Allow appointment notifications
          <Button variant="ghost" size="sm" onClick={allow}>
            Allow
          </Button>
        </div>
      )}
      {hints?.lastError && (
        <p className={styles.hint}>
          The last sync failed ({hints.lastError}). This phone will try again.
        </p>
      )}
      {hints && !(hints.exactAlarms && hints.batteryUnrestricted) && (
        <p className={styles.hint}>
          Android may delay reminders. Allow Alarms & reminders and unrestricted battery use in
          Android settings.
        </p>
      )}
    </div>
  );
}
