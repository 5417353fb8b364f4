/*
 * Holds the form for a new issue. The draft keeps what the user entered, and each render derives
 * from it what is still valid, since a kept draft can name a type, project or parent that has
 * since gone. The fields show these derived values and `create` sends them, so what is saved
 * matches what is on the screen. The description follows the template of the type until the user
 * types in it.
 */
import { useMemo } from 'react';
import { Link } from 'react-router';
import { deviceTimeZone } from '#/ui/dates/dates.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { ClockTextInput } from '#/ui/fields/ClockTextInput.tsx';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { capitalised } from '#/ui/kit/texts.ts';
import { useCreateIssue } from '../client.ts';
import { IssueSelect } from '../IssueSelect.tsx';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { IssueTypeBadge } from '../marks.tsx';
import {
  defaultIssueTypeId,
  type Issue,
  type IssuePriority,
  issuePriorities,
  issueTypeOf,
  newIssueStatus,
  offeredProjects,
} from '../records.ts';
import { isIssueClosed } from '../statuses.ts';
import { projectNamed, projectOptions } from './filters.ts';
import styles from './planning.module.css';

const priorityOptions = issuePriorities.map((value) => ({ value, label: capitalised(value) }));

export function NewIssueDialog({
  parent,
  onClose,
}: {
  parent: Issue | undefined;
  onClose: () => void;
}) {
  const { projects, statuses, issueTypes, allIssues, project, notify } = useIssuesLayout();
  // The parent's project comes first, then the one in the address, then the first that is offered.
  // With no project at all it is undefined, and the form can't be submitted.
  const firstProjectId =
    parent?.project_id ?? (projectNamed(project, projects) ?? offeredProjects(projects)[0])?.id;
  // The draft is kept under a name of its own for each parent, or for each project if there is no
  // parent, so text begun in one place doesn't turn up in another. `isEdited` records that the
  // user typed a description, and `wasKept` that the type was changed after that.
  const form = useForm(
    () => ({
      issue_type_id: defaultIssueTypeId(issueTypes),
      name: '',
      project_id: firstProjectId,
      parent_id: parent?.id ?? null,
      priority: 'medium' as IssuePriority,
      /** Until the user edits it, the form shows the template of the type. */
      description: '',
      date: '',
      time: '',
      rough_when: '',
      staged: false,
      isEdited: false,
      wasKept: false,
    }),
    { keptAs: parent ? `new issue under ${parent.id}` : `new issue in ${project}` },
  );
  const { draft, change } = form;
  // These four are taken out because they are not sent as they stand: date and time are converted
  // first, and the two flags only concern the form. The rest, such as `priority`, `rough_when` and
  // `staged`, goes along in `fields`.
  const { date, time, isEdited, wasKept, ...fields } = draft;
  // What the user had chosen when the form was left may be gone.
  const type = issueTypeOf(draft, issueTypes);
  // The flag decides, not the text, so a description that the user has emptied stays empty instead
  // of turning back into the template.
  const description = isEdited ? draft.description : (type?.description_template ?? '');
  const project_id = projects.find(({ id }) => id === draft.project_id)?.id;
  const chosenParent = allIssues.find((issue) => issue.id === draft.parent_id);
  // A parent counts only if it still exists and belongs to the chosen project. If neither a parent
  // nor a project is found, both sides are undefined and thus equal, and the inner `?? null`
  // covers that case. The field shows its hint when the result differs from the draft.
  const parent_id = chosenParent?.project_id === project_id ? (chosenParent?.id ?? null) : null;
  const status = newIssueStatus(statuses);
  const name = draft.name.trim();
  // Offers the open issues of the project. The chosen parent is let in even if it is closed, or
  // the field would have a value that is not among its options.
  const parents = useMemo(
    () =>
      allIssues.filter(
        (issue) =>
          issue.project_id === project_id &&
          (issue.id === parent_id || !isIssueClosed(issue, statuses)),
      ),
    [allIssues, project_id, parent_id, statuses],
  );

  const creating = useCreateIssue({
    form,
    // Given no undo, so the notice offers none.
    onSaved: () => notify('Issue created'),
  });
  const create = () => {
    // The same conditions also disable the submit button. Here they assure the compiler that the
    // project and the status exist.
    if (project_id === undefined || !status) return;
    // Clearing the date disables the time field but leaves its text in the draft, so a time counts
    // only together with a date. An empty date with 09:30 gives null for both, and a date with an
    // empty time gives null for the time alone.
    const when = {
      scheduled_on: date || null,
      scheduled_time: (date && time) || null,
      timezone: deviceTimeZone(),
    };
    const chosen = { project_id, parent_id, issue_type_id: type?.id ?? null };
    // The order matters: `fields` still holds the raw project, parent, type, name and description
    // of the draft, and the checked values after it overwrite them.
    const issue = { ...fields, ...when, ...chosen, name, description, status_id: status.id };
    creating.mutate(issue, onClose);
  };

  // Some fields change more than their own value. A new project clears the parent, as that
  // belonged to the old one. A new type sets `wasKept` to `isEdited`: an untouched description
  // simply switches to the other template, while an edited one stays and the notice offers the
  // template instead. Accepting that offer resets the text and both flags, so the description
  // follows the type again.
  return (
    <FormDialog
      open
      wide
      title="New issue"
      submitLabel="Create issue"
      canSubmit={name !== '' && project_id !== undefined && status !== undefined}
      hint={
        project_id === undefined && (
          <>
            <Link to="/issues/settings" onClick={onClose}>
              Create a project in Settings
            </Link>{' '}
            first.
          </>
        )
      }
      saving={creating}
      failed="Could not create this issue."
      onSubmit={create}
      onClose={onClose}
    >
      <ChoiceButtons
        label="Issue type"
        hideLabel
        named
        options={issueTypes.map((option) => ({
          value: option.id,
          label: (
            <>
              <IssueTypeBadge type={option} iconOnly />
              {option.name}
            </>
          ),
        }))}
        value={draft.issue_type_id}
        onChange={(id) => change({ issue_type_id: id, wasKept: isEdited })}
      />
      <FormField label="Title">
        <TextInput
          autoFocus
          maxLength={255}
          placeholder="What needs to happen?"
          value={draft.name}
          onChange={(typed) => change({ name: typed })}
        />
      </FormField>
      <div className={classes(forms.formRow, styles.threeFields)}>
        <FormField label="Project">
          <Select
            options={projectOptions(projects, project_id)}
            {...(project_id === undefined && { placeholder: 'Choose a project' })}
            value={project_id ?? ''}
            onChange={(id) => change({ project_id: Number(id), parent_id: null })}
          />
        </FormField>
        <FormField
          label="Parent, optional"
          hint={draft.parent_id !== parent_id && 'The one that you chose is gone.'}
        >
          <IssueSelect
            none="None"
            issues={parents}
            value={parent_id}
            onChange={(id) => change({ parent_id: id })}
          />
        </FormField>
        <FormField label="Priority">
          <Select
            options={priorityOptions}
            value={draft.priority}
            onChange={(priority) => change({ priority })}
          />
        </FormField>
      </div>
      <div className={classes(forms.formRow, styles.threeFields)}>
        <FormField label="Date (optional)">
          <DateInput value={date} onChange={(day) => change({ date: day })} />
        </FormField>
        <FormField label="Time (24-hour, optional)">
          <ClockTextInput
            disabled={!date}
            value={time}
            onChange={(typed) => change({ time: typed })}
          />
        </FormField>
        <FormField label="Rough date">
          <TextInput
            maxLength={255}
            placeholder="Around March 2027"
            value={draft.rough_when}
            onChange={(rough_when) => change({ rough_when })}
          />
        </FormField>
      </div>
      {wasKept && type && (
        <Notice tone="info" className={forms.last}>
          <div className={look.controls}>
            Your text was kept when the type changed.
            <Button
              variant="ghost"
              size="sm"
              onClick={() => change({ description: '', isEdited: false, wasKept: false })}
            >
              Use the {type.name} template instead
            </Button>
          </div>
        </Notice>
      )}
      <Checkbox
        className={forms.last}
        label="Stage it now, so it starts on the board"
        checked={draft.staged}
        onChange={(staged) => change({ staged })}
      />
      <FormField
        label="Description"
        hint={
          !isEdited &&
          type?.description_template &&
          `Started from the ${type.name} template. Change it in Settings.`
        }
      >
        <TextArea
          rows={9}
          maxLength={20_000}
          value={description}
          onChange={(typed) => change({ description: typed, isEdited: true })}
        />
      </FormField>
    </FormDialog>
  );
}
