/*
 * Draws the cards for one medicine: its schedule, reminder switches, look and weekly limit. None
 * of them keeps state. The schedule card only reads the medicine and opens the form sheet for
 * edits, while the others hand a partial edit to the parent's `change` and go on showing the
 * `medicine` they were given. An edit therefore appears once the parent passes a new `medicine`.
 */
import { Link } from 'react-router';
import { CommitOnBlurNumber } from '#/ui/fields/CommitOnBlurNumber.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { amountWithUnit, largestCount } from '../amounts.ts';
import { MedicineColourPicker, MedicineShapePicker } from '../LookPickers.tsx';
import type { Medicine, MedicineFields } from '../records.ts';
import rows from '../rows.module.css';
import { ReminderSwitches } from '../SwitchRow.tsx';
import { courseText, daysText } from '../scheduleTexts.ts';
import { useMedicineSheet } from '../useMedicineSheet.ts';
import styles from './medicine.module.css';

/**
 * The list uses each `time` as its key, so no two doses may share one. `soundSchedule` keeps that
 * rule by leaving a single dose per time. An as-needed medicine has no times, so it gets a
 * sentence in place of an empty list.
 */
export function ScheduleSection({ medicine, today }: { medicine: Medicine; today: string }) {
  const { openForm } = useMedicineSheet();
  const isScheduled = medicine.kind === 'scheduled';
  // Worked out for either kind of medicine; if the text is empty or missing, the paragraph at the
  // end is left out.
  const course = courseText(medicine, today);
  return (
    <SectionCard
      label="Schedule"
      title={<Titled name="Schedule" note={isScheduled ? daysText(medicine.days) : 'As needed'} />}
      action={
        <Button variant="link" size="sm" onClick={() => openForm(medicine.uuid)}>
          Change
        </Button>
      }
    >
      {isScheduled ? (
        <ul className={styles.times}>
          {medicine.times.map(({ time, amount, until, critical_at }) => (
            <li key={time}>
              <strong className={rows.name}>{time}</strong>{' '}
              <span className={rows.line}>
                {dotted(
                  amountWithUnit(amount, medicine.unit),
                  until && `take by ${until}`,
                  critical_at && `critical call ${critical_at}`,
                )}
              </span>
            </li>
          ))}
        </ul>
      ) : (
        <p className={rows.line}>No set times and no reminders. Log it when you take it.</p>
      )}
      {course && <p className={rows.note}>{course}</p>}
    </SectionCard>
  );
}

/**
 * The note sits inside the title, so cards that use this pass the plain name separately as their
 * `label`.
 */
function Titled({ name, note }: { name: string; note: string }) {
  return (
    <>
      {name} <span className={styles.titleNote}>{note}</span>
    </>
  );
}

/**
 * `Partial` reaches only the top level: a nested value such as `reminders` has to be passed whole.
 */
interface EditingProps {
  medicine: Medicine;
  change: (to: Partial<MedicineFields>) => void;
}

/**
 * The changed switch is spread over the current ones, because `change` needs both. With `{ snooze:
 * true, last_call: false }` stored and `{ last_call: true }` turned, the edit is `{ snooze: true,
 * last_call: true }`.
 */
export function RemindersSection({ medicine, change }: EditingProps) {
  return (
    <SectionCard
      label="Reminders"
      title="Reminders"
      action={
        <Button asChild variant="link" size="sm">
          <Link to="/medicine/reminders">Settings</Link>
        </Button>
      }
    >
      <ReminderSwitches
        reminders={medicine.reminders}
        onChange={(turned) => change({ reminders: { ...medicine.reminders, ...turned } })}
      />
    </SectionCard>
  );
}

/**
 * Each pick is an edit of its own with a single field, so choosing a colour leaves the shape out
 * of the edit.
 */
export function LookSection({ medicine, change }: EditingProps) {
  return (
    <SectionCard
      label="Look"
      title={<Titled name="Look" note="Shown on reminders and the widget" />}
    >
      <MedicineColourPicker value={medicine.color} onChange={(color) => change({ color })} />
      <MedicineShapePicker value={medicine.form} onChange={(form) => change({ form })} />
    </SectionCard>
  );
}

/**
 * The minimum is a quarter, so zero cannot stand for "no limit"; a `weekly_limit` of null does.
 * Steps are quarters too, which allows 2.5 but not 2.6.
 */
export function LimitSection({ medicine, change }: EditingProps) {
  return (
    <SectionCard label="Limit" title="Limit">
      <div className={rows.inline}>
        At most
        <div className={rows.number}>
          <CommitOnBlurNumber
            aria-label="Tablets in 7 days"
            min={0.25}
            max={largestCount}
            step={0.25}
            value={medicine.weekly_limit}
            onCommit={(weekly_limit) => change({ weekly_limit })}
          />
        </div>
        <span className={rows.note}>tablets in 7 days · leave blank for no limit</span>
      </div>
    </SectionCard>
  );
}
