/*
 * Draws the rows of the settings lists, one kind for issue types and one for projects, with a
 * count of issues and the row's buttons. Editing is handed to the parent through a callback, while
 * archiving and deleting are saved from the row itself. Both rows share a delete button that asks
 * first and runs the mutation the row gives it.
 */
import { Archive, ArchiveRestore, type LucideIcon, Pencil, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { Button, type ButtonProps } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { plural } from '#/ui/kit/plural.ts';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { IssueTypeBadge, ProjectMark, Tag } from '../marks.tsx';
import type { IssueProject, IssueType } from '../records.ts';
import { isIssueClosed } from '../statuses.ts';
import { useArchiveProject, useDeleteProject, useDeleteType } from './client.ts';
import styles from './settings.module.css';

export function IssueTypeSettingsRow({ type, onEdit }: { type: IssueType; onEdit: () => void }) {
  const { issues } = useIssuesLayout();
  // Closed issues count as well, because any issue with this type blocks its deletion. With one or
  // more uses the delete button is disabled.
  const uses = issues.filter(({ issue_type_id }) => issue_type_id === type.id).length;
  // A row whose id is still a local one is inert, since its buttons would put that id into a
  // request address.
  return (
    <li className={classes(look.row, styles.row)} inert={isUnsaved(type.id)}>
      <span className={styles.icon}>
        <IssueTypeBadge type={type} iconOnly />
      </span>
      <div className={look.fills}>
        <strong>{type.name}</strong>
        <div className={classes(look.line, look.small)}>
          <Tag>{type.description_template ? 'Template' : 'No template'}</Tag>
          {plural(uses, 'issue')}
        </div>
      </div>
      <RowButton icon={Pencil} word="Edit" aria-label={`Edit ${type.name}`} onClick={onEdit} />
      <DeleteButton
        name={`Delete ${type.name}`}
        disabled={uses > 0}
        title="Delete issue type"
        question={`Delete “${type.name}”? Types in use cannot be deleted.`}
        submitLabel="Delete type"
        failureText="Could not delete this type."
        saving={useDeleteType(type)}
      />
    </li>
  );
}

interface ProjectSettingsRowProps {
  project: IssueProject;
  /**
   * Passed in because the color depends on the whole list of projects, which the row does not
   * have.
   */
  color: number;
  onRename: () => void;
}

export function ProjectSettingsRow({ project, color, onRename }: ProjectSettingsRowProps) {
  const { issues, statuses, notify } = useIssuesLayout();
  // Done and cancelled issues are left out, so "0 open" does not mean that the project is empty.
  // That is why this count does not disable the delete button.
  const open = issues.filter(
    (issue) => issue.project_id === project.id && !isIssueClosed(issue, statuses),
  );
  const isArchived = Boolean(project.archived_at);
  // Only archiving shows a notice, with a way to undo it. Undoing saves a null `archived_at`, so
  // it does not raise a second notice. The callback can use `archiving` because it runs after the
  // constant is set.
  const archiving = useArchiveProject(project, ({ archived_at }) => {
    if (archived_at)
      notify(`${project.name} archived`, () => archiving.mutate({ archived: false }));
  });
  // The key on the archive button changes with the state, so React mounts a new button instead of
  // turning Archive into Restore in place. Focus on the old button therefore does not carry over
  // to the opposite action.
  return (
    <li inert={isUnsaved(project.id)}>
      <div className={classes(look.row, styles.row)}>
        <span className={styles.icon}>
          <ProjectMark icon={project.icon} color={color} />
        </span>
        <div className={look.fills}>
          <strong>{project.name}</strong>
          <div className={classes(look.line, look.small)}>
            {project.key && <Tag>{project.key}</Tag>}
            {open.length} open
          </div>
        </div>
        <RowButton icon={Pencil} word="Rename" onClick={onRename} />
        <RowButton
          key={String(isArchived)}
          icon={isArchived ? ArchiveRestore : Archive}
          word={isArchived ? 'Restore' : 'Archive'}
          onClick={() => archiving.mutate({ archived: !isArchived })}
        />
        <DeleteButton
          name="Delete"
          title="Delete project"
          question={`Delete “${project.name}”? The project must be empty.`}
          submitLabel="Delete project"
          failureText="Could not delete this project."
          saving={useDeleteProject(project)}
        />
      </div>
      <SaveFailure saving={archiving}>Could not archive this project.</SaveFailure>
    </li>
  );
}

/**
 * The word is the default accessible name, which keeps the button named when its text is hidden.
 * The other props are spread last so that a row can give a fuller name, such as "Edit Bug".
 */
function RowButton({
  icon: Icon,
  word,
  ...button
}: ButtonProps & { icon: LucideIcon; word: string }) {
  return (
    <Button variant="ghost" size="sm" className={look.bare} aria-label={word} {...button}>
      <Icon size={14} aria-hidden="true" />
      <span className={look.wideOnly}>{word}</span>
    </Button>
  );
}

interface DeleteButtonProps {
  /**
   * The accessible name of the button; the visible word is "Delete" in every row.
   */
  name: string;
  disabled?: boolean;
  title: string;
  question: string;
  submitLabel: string;
  failureText: string;
  /**
   * The result of `useDeleteType` fits as well, since both hooks return what `useRemove` gives.
   */
  saving: ReturnType<typeof useDeleteProject>;
}

function DeleteButton({
  name,
  disabled,
  title,
  question,
  submitLabel,
  failureText,
  saving,
}: DeleteButtonProps) {
  // Each row has its own dialog. A submit does not close it directly: that is left to the callback
  // given to `mutate`, so the dialog is still there to show a failure.
  const [open, setOpen] = useState(false);
  return (
    <>
      <RowButton
        icon={Trash2}
        word="Delete"
        aria-label={name}
        disabled={disabled}
        onClick={() => setOpen(true)}
      />
      <FormDialog
        open={open}
        danger
        title={title}
        description={question}
        submitLabel={submitLabel}
        saving={saving}
        failed={failureText}
        onSubmit={() => saving.mutate(undefined, () => setOpen(false))}
        onClose={() => setOpen(false)}
      />
    </>
  );
}
