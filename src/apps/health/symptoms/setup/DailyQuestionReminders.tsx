/*
 * Edits the reminder settings of a symptom in two panels, one for the time during an episode and
 * one for its start. It keeps no state of its own: what is shown comes from the reminders passed
 * in, and a change goes straight to onChange.
 */
import { Panel } from '#/ui/page/Panel.tsx';
import type { Symptom } from '../../records.ts';
import look from '../symptoms.module.css';
import { ClockBox, SwitchRow } from './settingRows.tsx';

export interface DailyQuestionRemindersProps {
  reminders: Symptom['reminders'];
  /**
   * Receives the complete object, with one field replaced, so the caller can store it as it is.
   */
  onChange: (reminders: Symptom['reminders']) => void;
}

/**
 * The time can be edited while the daily question is off. The evening setting is a plain switch,
 * and its hour appears in the text alone.
 */
export function DailyQuestionReminders({ reminders, onChange }: DailyQuestionRemindersProps) {
  return (
    <>
      <Panel name="While it lasts" framed={false}>
        <div className={look.rows}>
          <SwitchRow
            label="Ask me how bad it is"
            checked={reminders.daily}
            onChange={(daily) => onChange({ ...reminders, daily })}
          />
          <div className={look.row}>
            <span className={look.words}>Time</span>
            <ClockBox
              label="Time of the daily question"
              placeholder="10:00"
              value={reminders.daily_time}
              onCommit={(daily_time) => onChange({ ...reminders, daily_time })}
            />
          </div>
          <SwitchRow
            text="Ask again in the evening · 18:00"
            label="Ask again in the evening"
            checked={reminders.evening}
            onChange={(evening) => onChange({ ...reminders, evening })}
          />
        </div>
      </Panel>
      <Panel name="When it starts" framed={false}>
        <SwitchRow
          label="Check on me after two hours"
          checked={reminders.two_hour}
          onChange={(two_hour) => onChange({ ...reminders, two_hour })}
        />
      </Panel>
    </>
  );
}
