/*
 * Offers a button that opens a small form for adding to a visit: a new thing to do, an existing
 * issue or another visit. The outer component owns the form state and whether the panel is open,
 * and the inner one edits the draft and builds the request. The shape of the object passed to the
 * save decides what is created, so the fields of each shape matter to the client code.
 */
import { Plus } from 'lucide-react';
import { type FormEvent, useRef, useState } from 'react';
import { factsOf } from '#/api/saves.ts';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { Select } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { IssueSelect } from '../IssueSelect.tsx';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { type Issue, newIssueStatus, type TaskPhase, typeNamed } from '../records.ts';
import { issueWithId } from '../tree.ts';
import { type NewTask, useAddTask } from './client.ts';

/**
 * These choices are offered only before the visit. After it the select isn't drawn, and the kind
 * keeps its initial value, "task".
 */
const kinds = [
  { value: 'task', label: 'A thing to do' },
  { value: 'existing', label: 'An existing issue or visit' },
  { value: 'visit', label: 'Another visit' },
];

export function AddThingToDoForm({ issue, phase }: { issue: Issue; phase: TaskPhase }) {
  const [open, setOpen] = useState(false);
  // The state is held here and not in the panel, which unmounts when it closes, so a draft
  // survives closing. The key contains the phase and the issue, because a visit shows one form for
  // each phase and their drafts must not mix.
  const form = useForm<ThingToDo>(
    { kind: 'task', date: '', name: '', chosenId: null },
    {
      keptAs: `thing to do ${phase} issue ${issue.id}`,
      staysOpen: true,
      nextKeeps: ['kind', 'date'],
    },
  );
  const opener = useRef<HTMLButtonElement>(null);
  const end = () => {
    setOpen(false);
    // The panel is still in the page at this point, as React removes it only after the state
    // change is rendered. Focus goes back to the button if it was inside this block. If the user
    // has moved on to something else, it is left alone.
    if (opener.current?.parentElement?.contains(document.activeElement)) opener.current.focus();
  };
  return (
    <div className={look.stack}>
      <Button
        ref={opener}
        variant="ghost"
        size="sm"
        className={look.start}
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        <Plus size={14} aria-hidden="true" />
        {phase === 'before' ? 'Add a thing to do or another visit' : 'Add a task'}
      </Button>
      {open && <ThingToDoForm {...{ issue, phase, form }} onClose={end} />}
    </div>
  );
}

interface ThingToDo {
  kind: string;
  date: string;
  name: string;
  /**
   * Kept apart from the name, so switching between the kinds loses neither.
   */
  chosenId: number | null;
}

interface ThingToDoFormProps {
  issue: Issue;
  phase: TaskPhase;
  form: ReturnType<typeof useForm<ThingToDo>>;
  onClose: () => void;
}

function ThingToDoForm({ issue, phase, form, onClose }: ThingToDoFormProps) {
  const { issues, statuses, issueTypes } = useIssuesLayout();
  const { draft, change } = form;
  const { kind, date } = draft;
  const adding = useAddTask(issue, { form });
  const add = (task: NewTask) => adding.mutate(task, onClose);
  // Another visit was created, but could not be linked.
  const isMade = adding.error !== null && adding.lastSave && factsOf(adding.lastSave).memory.parts;

  const name = draft.name.trim();
  // The id is looked up again among the current issues. One that is no longer there becomes
  // undefined, which empties the select and disables the button.
  const chosenId = issueWithId(draft.chosenId, issues)?.id;
  // The name is trimmed first, so one made of spaces counts as empty.
  const canSubmit = kind === 'existing' ? chosenId !== undefined : name !== '';
  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (!canSubmit) return;
    // The date field gives an empty string for no date, while the requests use null.
    const scheduled_on = date || null;
    if (kind === 'task') return add({ name, phase, scheduled_on });
    if (kind === 'existing') return chosenId && add({ target_id: chosenId });
    // Another visit needs the fields of a full issue. It takes the project and time zone of this
    // visit, and also its status if there is none for new issues. The type stays null when no type
    // is named "appointment". No phase is sent, and the client code then treats the visit as one
    // of the things to do before.
    add({
      name,
      description: '',
      priority: 'medium',
      project_id: issue.project_id,
      status_id: newIssueStatus(statuses)?.id ?? issue.status_id,
      parent_id: null,
      issue_type_id: typeNamed('appointment', issueTypes)?.id ?? null,
      scheduled_on,
      timezone: issue.timezone,
    });
  };

  return (
    <form className={classes(look.card, look.stack)} onSubmit={submit}>
      {phase === 'before' && (
        <Select
          label="Add"
          options={kinds}
          value={kind}
          onChange={(chosen) => change({ kind: chosen })}
        />
      )}
      {kind === 'existing' ? (
        <IssueSelect
          label="Issue or visit"
          none="Choose an issue"
          issues={issues.filter(({ id }) => id !== issue.id)}
          value={chosenId ?? null}
          onChange={(id) => change({ chosenId: id })}
        />
      ) : (
        <div className={forms.formRow}>
          <TextInput
            autoFocus
            label="Thing to do"
            maxLength={255}
            value={draft.name}
            onChange={(typed) => change({ name: typed })}
          />
          <DateInput
            label="Date (optional)"
            value={date}
            onChange={(day) => change({ date: day })}
          />
        </div>
      )}
      <SaveFailure saving={adding}>Could not add this task.</SaveFailure>
      <div className={look.controls}>
        <Button type="submit" size="sm" disabled={!canSubmit} busy={adding}>
          {isMade ? 'Retry linking visit' : 'Add'}
        </Button>
        <CancelButton form={form} size="sm" onClose={onClose} />
      </div>
    </form>
  );
}
