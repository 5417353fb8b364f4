/*
 * Holds the form's version of a medicine, the rules it must meet, and the conversions to and from
 * the stored fields. Numbers are kept as text and missing values as empty strings, so that
 * anything half typed can be represented. The usual path is from a new or stored medicine to a
 * draft, through `validateMedicineDraft`, and then to `medicineBody`. The conversion doesn't
 * validate, so a body is fit to save once `firstDraftProblem` finds nothing.
 */
import { isClockTime } from '#/ui/dates/clock.ts';
import { numberText, parseCount, parseQuarter, parseWholeInRange } from '../amounts.ts';
import type { MedicineDays, MedicineFields, MedicineTime } from '../records.ts';

/** A medicine as it is being typed. */
export interface MedicineDraft extends Pick<MedicineFields, 'name' | 'form' | 'color' | 'kind'> {
  strength: string;
  daysMode: MedicineDays['mode'];
  /**
   * In the order they were chosen. `daysOf` sorts them for the body.
   */
  weekdays: number[];
  every: string;
  startsOn: string;
  /**
   * Empty when the medicine has no end.
   */
  endsOn: string;
  times: DoseTimeDraft[];
  snooze: boolean;
  lastCall: boolean;
  lowDays: string;
  lowCount: string;
  /** Asked only for a new medicine. */
  stock: string;
}

/**
 * An empty `until` or `criticalAt` means that there is none, and becomes null in the body. An
 * empty `time` is a row not yet filled in and fails the validation.
 */
export interface DoseTimeDraft {
  time: string;
  amount: string;
  until: string;
  criticalAt: string;
}

export const mostTimes = 12;
/**
 * The messages in `validateMedicineDraft` spell out this limit and the next one as numbers, so
 * they have to be changed together. The message for `mostTimes` is built from the constant.
 */
export const longestName = 120;
export const longestStrength = 60;

/**
 * The default applies when the argument is left out or undefined. An empty string is kept and
 * gives a blank row.
 */
export const newDoseTimeDraft = (time = '08:00'): DoseTimeDraft => ({
  time,
  amount: '1',
  until: '',
  criticalAt: '',
});

export const newMedicineDraft = (startsOn: string): MedicineDraft => ({
  name: '',
  strength: '',
  form: 'tablet',
  color: 0,
  kind: 'scheduled',
  daysMode: 'daily',
  weekdays: [0, 1, 2, 3, 4],
  every: '2',
  startsOn,
  endsOn: '',
  times: [newDoseTimeDraft()],
  snooze: true,
  lastCall: true,
  lowDays: '7',
  lowCount: '',
  stock: '',
});

/**
 * Starts from a new draft and lays the stored values over it, so fields without a stored
 * counterpart still have something to show. A daily medicine keeps the weekdays 0 to 4 and an
 * interval of 2, ready for a change of mode. An as-needed medicine without times keeps the 08:00
 * row for a change of kind.
 */
export function draftFromMedicine(medicine: MedicineFields): MedicineDraft {
  const { name, form, color, kind, days, times, reminders, low_count } = medicine;
  return {
    ...newMedicineDraft(medicine.starts_on),
    name,
    strength: medicine.strength ?? '',
    form,
    color,
    kind,
    daysMode: days.mode,
    ...(days.mode === 'weekdays' && { weekdays: days.weekdays }),
    ...(days.mode === 'interval' && { every: String(days.every) }),
    endsOn: medicine.ends_on ?? '',
    ...(times.length > 0 && { times: times.map(draftFromTime) }),
    snooze: reminders.snooze,
    lastCall: reminders.last_call,
    lowDays: String(medicine.low_days),
    lowCount: low_count === null ? '' : numberText(low_count),
  };
}

const draftFromTime = ({ time, amount, until, critical_at }: MedicineTime): DoseTimeDraft => ({
  ...newDoseTimeDraft(time),
  amount: numberText(amount),
  until: until ?? '',
  criticalAt: critical_at ?? '',
});

/**
 * Gives the order in which problems are reported, and the keys of `DraftProblems`. A new entry
 * here makes the compiler ask for its rule in `validateMedicineDraft`.
 */
const problemOrder = ['name', 'strength', 'times', 'days', 'dates', 'low', 'stock'] as const;

export type DraftProblems = Record<(typeof problemOrder)[number], string | undefined>;

export const firstDraftProblem = (problems: DraftProblems): string | undefined =>
  problemOrder.map((field) => problems[field]).find(Boolean);

/**
 * Always returns every key, with undefined where nothing is wrong. Fields that the chosen kind
 * hides are not checked, since the user couldn't see what to correct.
 */
export function validateMedicineDraft(draft: MedicineDraft, isNew: boolean): DraftProblems {
  const isScheduled = draft.kind === 'scheduled';
  const name = draft.name.trim();
  // Within a field `??` moves on to the next rule when the one before found nothing, so the first
  // message wins. The dates are ISO text, which compares in calendar order, and an end on the
  // start date is allowed.
  return {
    name:
      when(!name, 'Enter a name.') ??
      when(name.length > longestName, 'The name can have at most 120 characters.'),
    strength: when(
      draft.strength.trim().length > longestStrength,
      'The strength can have at most 60 characters.',
    ),
    times: isScheduled ? validateDoseTimes(draft.times) : undefined,
    days: isScheduled ? daysProblem(draft) : undefined,
    dates:
      when(!/^\d{4}-\d\d-\d\d$/.test(draft.startsOn), 'Choose a start date.') ??
      when(
        isScheduled && draft.endsOn !== '' && draft.endsOn < draft.startsOn,
        'The end date cannot be before the start date.',
      ),
    low: isScheduled
      ? when(
          !parseWholeInRange(draft.lowDays, 1, 60),
          'Warn between 1 and 60 days before it runs out.',
        )
      : when(
          isNoCount(draft.lowCount),
          'The warning count must be a number in steps of a quarter.',
        ),
    stock: when(
      isNew && isNoCount(draft.stock),
      'The stock must be a number in steps of a quarter.',
    ),
  };
}

const when = (isWrong: boolean, message: string) => (isWrong ? message : undefined);

/**
 * A blank field is fine, because these counts are optional.
 */
const isNoCount = (text: string) => text.trim() !== '' && parseCount(text) === null;

const daysProblem = ({ daysMode, weekdays, every }: MedicineDraft) =>
  when(daysMode === 'weekdays' && weekdays.length === 0, 'Choose at least one weekday.') ??
  when(
    daysMode === 'interval' && !parseWholeInRange(every, 2, 60),
    'Every N days takes a number from 2 to 60.',
  );

export function validateDoseTimes(times: readonly DoseTimeDraft[]): string | undefined {
  if (times.length === 0) return 'Add at least one time.';
  if (times.length > mostTimes) return `A medicine can have at most ${mostTimes} times.`;
  const clock = times.map(({ time }) => time);
  // `indexOf` finds the first place of a time, so a smaller index means it was there before. For
  // 08:00, 14:00, 08:00 the last one has index 2 but is first found at 0.
  const twice = clock.find((time, index) => clock.indexOf(time) < index);
  // Problems of single times come before duplicates. Two blank rows are therefore reported as
  // missing times, not as the same time twice.
  return times.map(validateDoseTime).find(Boolean) ?? (twice && `${twice} is there twice.`);
}

/**
 * The time is checked first, because the later messages quote it and the comparisons depend on it.
 */
export function validateDoseTime({ time, amount, until, criticalAt }: DoseTimeDraft) {
  if (!isClockTime(time)) return 'Enter each time.';
  const number = parseQuarter(amount);
  // `!number` covers both text that can't be read as an amount and an amount of 0.
  if (!number || number > 100) {
    return `The amount at ${time} must be between 0.25 and 100, in steps of a quarter.`;
  }
  // Clock times are compared as text within one day, so a window can't run past midnight: for a
  // dose at 23:30, 00:30 counts as earlier.
  if (until && until <= time) return `“Take by” at ${time} must be later than the time itself.`;
  if (criticalAt && criticalAt <= time) {
    return `The critical call at ${time} must be later than the time itself.`;
  }
  // The same minute is allowed. Without a critical call the comparison is with an empty string,
  // which is never greater.
  return when(
    until !== '' && criticalAt > until,
    `The critical call at ${time} cannot be later than “Take by”.`,
  );
}

/** Fields that the editor never shows come from the `stored` medicine; those it hides are not sent. */
export function medicineBody(draft: MedicineDraft, stored?: MedicineFields): MedicineFields {
  const isScheduled = draft.kind === 'scheduled';
  // The fallback of 1 serves drafts that were not validated. `|| null` turns the empty strings of
  // the form into the nulls of the stored fields.
  const times = draft.times.map(({ time, amount, until, criticalAt }) => ({
    time,
    amount: parseQuarter(amount) ?? 1,
    until: until || null,
    critical_at: criticalAt || null,
  }));
  // Without `stored` the fields that the editor lacks get their values for a new medicine. An
  // as-needed medicine keeps its stored `low_days`, or 7, whatever the hidden field says. A
  // scheduled one loses `low_count` and `weekly_limit` even if they were stored.
  return {
    name: draft.name.trim(),
    strength: draft.strength.trim() || null,
    form: draft.form,
    color: draft.color,
    kind: draft.kind,
    days: isScheduled ? daysOf(draft) : { mode: 'daily' },
    starts_on: draft.startsOn,
    ends_on: (isScheduled && draft.endsOn) || null,
    paused: stored?.paused ?? false,
    times: isScheduled ? times : [],
    reminders: { snooze: draft.snooze, last_call: draft.lastCall },
    pack_size: stored?.pack_size ?? null,
    low_days: isScheduled ? Number(draft.lowDays) : (stored?.low_days ?? 7),
    low_count: isScheduled ? null : parseQuarter(draft.lowCount),
    weekly_limit: isScheduled ? null : (stored?.weekly_limit ?? null),
  };
}

function daysOf({ daysMode: mode, weekdays, every }: MedicineDraft): MedicineDays {
  // Sorts a copy to leave the draft alone. The order makes bodies comparable: choosing 2 and then
  // 0 gives the same list as 0 and then 2.
  if (mode === 'weekdays') return { mode, weekdays: [...weekdays].sort() };
  return mode === 'interval' ? { mode, every: Number(every) } : { mode };
}

/**
 * `stock` is a part of the body for a new medicine alone, and is left out when no amount can be
 * read, while a typed 0 that parses as 0 is sent.
 */
export function newMedicineBody(draft: MedicineDraft) {
  const stock = parseQuarter(draft.stock);
  return { ...medicineBody(draft), ...(stock !== null && { stock }) };
}
