/*
 * Shows the reminders part of the set-up: a row for each reminder, then a switch for offering
 * yesterday on the Feelings page. The levels are passed on so that the rows can name theirs. A
 * failed load is reported unless a save error is already shown.
 */
import { Switch } from '#/ui/kit/Switch.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import { useFeelingsReminders, useOfferYesterday } from '../client.ts';
import styles from '../feelings.module.css';
import { RowWords } from '../LinkRow.tsx';
import type { FeelingLevel } from '../records.ts';
import { Section } from '../Section.tsx';
import { ReminderRows } from './ReminderRows.tsx';

export const remindersAnchor = 'feelings-reminders';

export function FeelingRemindersSection({ levels }: { levels: readonly FeelingLevel[] }) {
  const { data, isError } = useFeelingsReminders();
  const save = useOfferYesterday();
  // While a save is pending, the value being sent is shown, so the switch moves at once. Otherwise
  // the loaded value counts, and true stands in until there is one. After a failed save the switch
  // falls back to the loaded value.
  const showsYesterday = (save.isPending ? save.variables.to : data)?.yesterday_if_open ?? true;
  return (
    <Section id={remindersAnchor} title="Reminders" aside="All yours, all off at first">
      <ReminderRows rows={data?.reminders ?? []} levels={levels} />
      <div className={styles.rows}>
        <div className={styles.row}>
          <RowWords name="Yesterday, if still open" detail="A row on the Feelings page, no alert" />
          <Switch
            label="Yesterday, if still open"
            checked={showsYesterday}
            onChange={(yesterday_if_open) =>
              save.mutate({
                from: { yesterday_if_open: showsYesterday },
                to: { yesterday_if_open },
              })
            }
          />
        </div>
      </div>
      <HealthSaveFailure saving={save} />
      {isError && !save.error && <ReadFailure>Could not load reminders.</ReadFailure>}
      <p className={styles.quiet}>A reminder that finds the day already filled stays silent.</p>
    </Section>
  );
}
