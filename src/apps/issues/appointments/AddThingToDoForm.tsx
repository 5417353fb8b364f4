import { Plus } from 'lucide-react';
import { type FormEvent, useRef, useState } from 'react';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { Select } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';
import { useCreateIssue } from '../client.ts';
import { IssueSelect } from '../IssueSelect.tsx';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { type Issue, newIssueStatus, type TaskPhase, typeNamed } from '../records.ts';
import { useAddTask } from './client.ts';

const kinds = [
  { value: 'task', label: 'A thing to do' },
  { value: 'existing', label: 'An existing issue or visit' },
  { value: 'visit', label: 'Another visit' },
];

export function AddThingToDoForm({ issue, phase }: { issue: Issue; phase: TaskPhase }) {
  const { issues, statuses, issueTypes } = useIssuesLayout();
  const [open, setOpen] = useState(false);
  /** The last choices are the defaults for the next thing to do. */
  const [last, setLast] = useState({ kind: 'task', date: '' });
  const { draft, change, forget } = useDraft(
    {
      ...last,
      name: '',
      chosenId: null as number | null,
      /** An appointment that was created but still has to be linked. */
      madeId: null as number | null,
    },
    `issue-${issue.id}-task-${phase}`,
  );
  const { kind, chosenId, madeId } = draft;
  const opener = useRef<HTMLButtonElement>(null);
  const adding = useAddTask(issue, () => {
    setLast({ kind, date: draft.date });
    forget();
    setOpen(false);
    if (opener.current?.parentElement?.contains(document.activeElement)) opener.current.focus();
  });
  const creating = useCreateIssue(({ id }) => {
    change({ madeId: id });
    adding.mutate({ target_id: id });
  });

  const name = draft.name.trim();
  const targetId = madeId ?? (kind === 'existing' ? chosenId : null);
  const canSubmit = targetId !== null || (kind !== 'existing' && name !== '');
  const isPending = adding.isPending || creating.isPending;
  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (!canSubmit || isPending) return;
    const scheduled_on = draft.date || null;
    adding.reset();
    creating.reset();
    if (targetId !== null) return adding.mutate({ target_id: targetId });
    if (kind === 'task') return adding.mutate({ name, phase, scheduled_on });
    creating.mutate({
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
      {open && (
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
              value={chosenId}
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
                value={draft.date}
                onChange={(date) => change({ date })}
              />
            </div>
          )}
          <WriteFailure write={[adding, creating]}>Could not add this task.</WriteFailure>
          <Button
            type="submit"
            size="sm"
            className={look.start}
            disabled={!canSubmit}
            busy={isPending}
          >
            {madeId !== null && !adding.isPending ? 'Retry linking visit' : 'Add'}
          </Button>
        </form>
      )}
    </div>
  );
}
