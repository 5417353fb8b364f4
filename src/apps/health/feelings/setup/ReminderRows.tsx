/*
 * Lists reminders, each with a time field and a switch that save on their own. While a row's save
 * is pending it shows the values being sent, and afterwards the row it was given. Each change
 * sends the setting shown before it and the complete new one.
 */
import { Switch } from '#/ui/kit/Switch.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import { useChangeReminder } from '../client.ts';
import shared from '../feelings.module.css';
import { RowWords } from '../LinkRow.tsx';
import type { FeelingLevel, Reminder, ReminderSetting } from '../records.ts';
import { NarrowTimeField } from './fields.tsx';
import styles from './setup.module.css';

interface ReminderRowsProps {
  rows: readonly Reminder[];
  levels: readonly FeelingLevel[];
}

export function ReminderRows({ rows, levels }: ReminderRowsProps) {
  // Also the case while the reminders are still loading, as the section then passes an empty list.
  if (rows.length === 0) return null;
  return (
    <div className={shared.rows}>
      {rows.map((row) => (
        <ReminderRow
          key={row.level_uuid ?? row.kind}
          row={row}
          level={levels.find(({ uuid }) => uuid === row.level_uuid)}
        />
      ))}
    </div>
  );
}

function ReminderRow({ row, level }: { row: Reminder; level: FeelingLevel | undefined }) {
  const save = useChangeReminder(row);
  // A pending change hides the pause at once. Switching a paused 20:00 reminder off shows it as
  // off, with its normal condition, before the server has answered.
  const { enabled, time, paused } = save.isPending ? { ...save.variables.to, paused: false } : row;
  const { title, condition } = describe(row, level);
  // Takes the time and the switch together, so a control that changes one must pass on the other
  // as shown.
  const change = (to: ReminderSetting) => save.mutate({ from: { enabled, time }, to });
  return (
    <div>
      <div className={shared.row}>
        <RowWords
          name={title}
          detail={paused ? 'Paused after three days without an answer' : condition}
        />
        {/* Its room is kept, so that the switches below stay in place. */}
        <span className={styles.time}>
          {enabled && (
            <NarrowTimeField
              name={`${title} reminder time`}
              value={time}
              onCommit={(typed) => change({ enabled, time: typed })}
            />
          )}
        </span>
        <Switch
          label={`Remind: ${title}`}
          checked={enabled}
          onChange={(on) => change({ enabled: on, time })}
        />
      </div>
      <div className={styles.under}>
        <HealthSaveFailure saving={save} />
      </div>
    </div>
  );
}

/**
 * Words a row by its kind. What is neither the drawing nor the overall question is treated as a
 * level's reminder, and is called "Level" if that level isn't in the list.
 */
function describe({ kind }: Reminder, level: FeelingLevel | undefined) {
  if (kind === 'draw_day') return { title: 'Draw the day', condition: 'only if the day has a gap' };
  if (kind === 'day_overall')
    return { title: 'The day overall', condition: 'only if not answered' };
  return {
    title: level?.name ?? 'Level',
    condition:
      level?.rhythm === 'once_a_day'
        ? 'only if not set today'
        : 'only if nothing in the three hours before',
  };
}
