/*
 * Adds issues one after another from a single line, either under a given parent or in the backlog.
 * The form's draft holds the title, type and project; on submit it is combined with the parent,
 * the project of the page and the default status into one create request. The project select
 * appears only when neither the parent nor the page settles the project. Focus returns to the
 * title box after a submit, ready for the next issue.
 */
import { Circle } from 'lucide-react';
import { type FormEvent, useRef } from 'react';
import { Link } from 'react-router';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Menu, MenuItem } from '#/ui/kit/Menu.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useCreateIssue } from '../client.ts';
import look from '../issues.module.css';
import { useIssuesGround } from '../issuesContext.ts';
import { IssueTypeBadge } from '../marks.tsx';
import {
  defaultIssueTypeId,
  type Issue,
  type IssueType,
  issueTypeOf,
  newIssueStatus,
  offeredProjects,
} from '../records.ts';
import { projectNamed, projectOptions } from './filters.ts';
import styles from './planning.module.css';

/** A one-line form that adds an issue to the backlog, or a sub-issue to its parent. */
export function QuickAddIssue({ parent }: { parent?: Issue }) {
  const { projects, statuses, issueTypes, project } = useIssuesGround();
  // The kept name contains the parent's id or the page's project, so drafts begun in different
  // places have different names. Type and project are listed to carry over to the next issue; the
  // title is not.
  const form = useForm(
    { title: '', issue_type_id: defaultIssueTypeId(issueTypes), project },
    {
      keptAs: parent ? `sub-issue of ${parent.id}` : `new issue in the backlog of ${project}`,
      staysOpen: true,
      nextKeeps: ['issue_type_id', 'project'],
    },
  );
  const { draft, change } = form;
  const box = useRef<HTMLInputElement>(null);
  const adding = useCreateIssue({ form, waitsForReads: false });

  const type = issueTypeOf(draft, issueTypes);
  const offered = offeredProjects(projects);
  // The parent's project wins over the page's, which keeps a sub-issue in the project of its
  // parent. If this is undefined, the user chooses.
  const fixedId = parent?.project_id ?? projectNamed(project, projects)?.id;
  // The draft's project is looked up among unarchived ones only, with the first of them as the
  // fallback. With projects 3 and 5 offered, a draft project of '' gives 3 and '5' gives 5. With
  // none offered the id is undefined, which disables "Add" and shows the link to Settings.
  const projectId = fixedId ?? (projectNamed(draft.project, offered) ?? offered[0])?.id;
  const status = newIssueStatus(statuses);
  const name = draft.title.trim();

  const add = (event: FormEvent) => {
    event.preventDefault();
    // The button's disabled state covers the name and the project but not the status, which is
    // undefined only when there are no statuses at all.
    if (!name || projectId === undefined || !status) return;
    // The type's template becomes the description, since this form has no field for one. Parent
    // and type must be null rather than undefined when absent, as the issue fields require.
    adding.mutate({
      name,
      description: type?.description_template ?? '',
      priority: 'medium',
      project_id: projectId,
      status_id: status.id,
      parent_id: parent?.id ?? null,
      issue_type_id: type?.id ?? null,
    });
    // "Add" gets disabled when the title is cleared, and the user may type the next one.
    box.current?.focus();
  };

  return (
    <div className={look.stack}>
      <form
        className={look.controls}
        aria-label={parent ? 'Add sub-issue' : 'Add issue to the backlog'}
        onSubmit={add}
      >
        <IssueTypePicker
          types={issueTypes}
          chosen={type}
          onChange={(issue_type_id) => change({ issue_type_id })}
        />
        <div className={styles.quickTitle}>
          <TextInput
            ref={box}
            size="sm"
            aria-label={parent ? 'Sub-issue title' : 'Issue title'}
            placeholder={parent ? 'Add a smaller step…' : 'Add to the backlog…'}
            maxLength={255}
            value={draft.title}
            onChange={(typed) => change({ title: typed })}
          />
        </div>
        {fixedId === undefined && (
          <div className={styles.quickProject}>
            <Select
              size="sm"
              aria-label="Project for the new issue"
              options={projectOptions(projects)}
              {...(!offered.length && { placeholder: 'No project yet' })}
              value={projectId ?? ''}
              onChange={(id) => change({ project: id })}
            />
          </div>
        )}
        <Button
          type="submit"
          variant="ghost"
          size="sm"
          // Enter adds the next one as soon as it is typed.
          loading={adding}
          disabled={!name || projectId === undefined}
        >
          Add
        </Button>
        <CancelButton form={form} size="sm" />
      </form>
      {projectId === undefined && (
        <p className={look.muted}>
          <Link to="/issues/settings">Create a project in Settings</Link> first.
        </p>
      )}
      <SaveFailure saving={adding}>Could not add this issue.</SaveFailure>
    </div>
  );
}

interface IssueTypePickerProps {
  types: IssueType[];
  chosen: IssueType | undefined;
  onChange: (id: number) => void;
}

/**
 * Shows the chosen type as an icon only, so its name has to be in the button's label. A draft
 * whose type id matches no type shows a circle and reads "Type: None". The menu offers no way back
 * to having no type.
 */
function IssueTypePicker({ types, chosen, onChange }: IssueTypePickerProps) {
  return (
    <Menu
      align="start"
      trigger={
        <Button
          variant="ghost"
          size="sm"
          className={look.bare}
          aria-label={`Type: ${chosen?.name ?? 'None'}`}
        >
          {chosen ? (
            <IssueTypeBadge type={chosen} iconOnly />
          ) : (
            <Circle size={16} aria-hidden="true" />
          )}
        </Button>
      }
    >
      {types.map((type) => (
        <MenuItem key={type.id} label={type.name} onSelect={() => onChange(type.id)}>
          <IssueTypeBadge type={type} />
        </MenuItem>
      ))}
    </Menu>
  );
}
