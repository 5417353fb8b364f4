/*
 * Edits a new or an existing entry in a dialog. The start values become a draft, which is read
 * back into a body and a problem on each render; submitting sends the body only if there is one.
 * Failures of the save are shown at the top of the form, with overlapping entries listed.
 */
import { useState } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { DateTimeInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { LeftOverText } from '#/ui/fields/LeftOverText.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Notice } from '#/ui/kit/Notice.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { categoryPathLabel, type TimeCategoryIndex } from '../categories.ts';
import { isRevisionConflict, overlapConflicts, useSaveEntry } from '../client.ts';
import { formatClock } from '../formats.ts';
import type { EntryBody, TimeEntry } from '../records.ts';
import { TimeCategorySelect } from '../TimeCategorySelect.tsx';
import styles from '../time.module.css';
import { entryToDraft, readEntryDraft } from './entryDraft.ts';

export function TimeEntryEditor({
  index,
  start,
  onClose,
}: {
  index: TimeCategoryIndex;
  /** The initial values of a new entry, or the entry to change. */
  start: EntryBody | TimeEntry;
  onClose: () => void;
}) {
  // The id alone decides between changing and adding: the title, the key of the form and the
  // request all follow from it.
  const entry = 'id' in start ? start : undefined;
  // A new entry's suggested start changes with the clock. Only a recorded session has a fixed start.
  const newKey = start.note ? start.started_at : toIsoDate(start.started_at);
  // The key tells forms apart. A saved entry has its own by id. New ones share one per day, unless
  // the start values have a note: then the key holds the exact start.
  const form = useForm(
    entryToDraft(start),
    entry ? { keptAs: `time entry ${entry.id}`, texts: ['note'] } : { keptAs: `time on ${newKey}` },
  );
  const { draft, from, change } = form;
  const { period } = draft;
  // Problems stay hidden until the first submit, so that a form just opened shows no complaint.
  // After that they follow each change of the draft.
  const [tried, setTried] = useState(false);
  // The first ten characters of the start are its day, as in "2000-01-31". A new entry is looked
  // for in the timeline of that day, so this follows the start typed in and not the day of the
  // page.
  const save = useSaveEntry(entry, period.start.slice(0, 10), { form });
  // The problem appears at the category field while none is chosen, and otherwise in the notice
  // below the fields.
  const { body, problem } = readEntryDraft(draft, start);
  // Taken from `start` because the draft keeps the times in another form, as `period`, while
  // `from` needs the same fields as the body.
  const { category_id, started_at, ended_at } = start;
  return (
    <FormDialog
      open
      wide
      title={entry ? 'Edit entry' : 'Add entry'}
      submitLabel={entry ? 'Save' : 'Add entry'}
      pending={save}
      onSubmit={() => {
        setTried(true);
        if (body) {
          // `onClose` is handed over instead of being called here, which leaves it to the save
          // when the dialog closes.
          save.mutate(
            { from: { category_id, started_at, ended_at, note: from.note }, to: body },
            onClose,
          );
        }
      }}
      onCancel={form.discard}
      onClose={onClose}
    >
      <EntrySaveError save={save} index={index} />
      <FormField label="Category" error={tried && !draft.category_id ? problem : undefined}>
        <TimeCategorySelect
          index={index}
          value={draft.category_id}
          onChange={(category_id) => change({ category_id })}
        />
      </FormField>
      <div className={styles.pair}>
        <FormField label="Start">
          <DateTimeInput
            value={period.start}
            onChange={(start) => change({ period: { ...period, start } })}
          />
        </FormField>
        <FormField label="End" hint="Leave empty while the timer runs.">
          <DateTimeInput
            value={period.end}
            onChange={(end) => change({ period: { ...period, end } })}
          />
        </FormField>
      </div>
      <FormField label="Note (optional)">
        <TextArea
          rows={2}
          maxLength={500}
          value={draft.note}
          onChange={(note) => change({ note })}
        />
      </FormField>
      {tried && draft.category_id && problem && <Notice tone="warning">{problem}</Notice>}
      <LeftOverText form={form} />
    </FormDialog>
  );
}

interface SaveErrorProps {
  save: ReturnType<typeof useSaveEntry>;
  index: TimeCategoryIndex;
}

/**
 * Picks the most specific message: overlapping entries first, then a change made elsewhere, then
 * the general failure text.
 */
function EntrySaveError({ save, index }: SaveErrorProps) {
  const failure = useFailureText(save, 'Could not save the entry.');
  if (!failure) return null;
  const { error } = save;
  const conflicts = overlapConflicts(error);
  // Null also stands for a refusal that names no entries, so below this point there is at least
  // one to list.
  if (!conflicts) {
    return (
      <Notice tone="error">
        {isRevisionConflict(error)
          ? 'This entry changed somewhere else. Close the form and open it again.'
          : failure}
      </Notice>
    );
  }
  // One conflict reads "an existing entry", three read "3 entries". A conflicting timer that still
  // runs has no end and is shown up to "now".
  return (
    <Notice tone="error">
      This overlaps {conflicts.length === 1 ? 'an existing entry' : `${conflicts.length} entries`}.
      Change the times so they do not cross:
      <ul className={styles.list} aria-label="Overlapping entries">
        {conflicts.map(({ id, category_id, started_at, ended_at }) => (
          <li
            key={id}
          >{`${categoryPathLabel(index, category_id)}, ${formatClock(started_at)}–${ended_at ? formatClock(ended_at) : 'now'}`}</li>
        ))}
      </ul>
    </Notice>
  );
}
