/*
 * Shows one settings row that turns this phone's feelings reminders on or off. The switch follows
 * the phone's status, but shows the requested value while a change is pending. A failed change or
 * status read appears under it, as does the error of the phone's last sync.
 */
import { classes } from '#/ui/kit/classes.ts';
import { Switch } from '#/ui/kit/Switch.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { useFeelingsPhoneStatus, usePhoneReminders } from './client.ts';
import styles from './FeelingsRemindersSwitch.module.css';

export function FeelingsRemindersSwitch() {
  const { status, isConfigured } = useFeelingsPhoneStatus();
  const change = usePhoneReminders();
  // A phone set up for another account counts as having no status: the switch is then off and
  // disabled, and that account's sync error stays hidden.
  const own = isConfigured ? status.data : undefined;
  return (
    <div className={rows.sectionRow}>
      <div className={rows.sectionRowMain}>
        <span className={rows.sectionRowTitle}>Feelings reminders</span>
        <span className={rows.sectionRowMeta}>
          Reminders you turn on in Feelings set-up. The widget works with this off.
        </span>
      </div>
      <Switch
        label="Feelings reminders"
        checked={change.isPending ? change.variables : (own?.reminders ?? false)}
        disabled={!own || change.isPending}
        onChange={(on) => change.mutate(on)}
      />
      <SaveFailure saving={change} error={status.error} className={styles.whole}>
        Could not change Feelings reminders.
      </SaveFailure>
      {own?.lastError && (
        <p className={classes(rows.sectionRowMeta, styles.whole)}>
          The last sync failed ({own.lastError}). This phone will try again.
        </p>
      )}
    </div>
  );
}
