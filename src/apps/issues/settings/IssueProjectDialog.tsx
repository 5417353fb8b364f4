/*
 * Creates a project, or edits the one it is given, in a single dialog. The form's draft feeds the
 * name, icon, color and key fields, and saving passes both the form's `from` and the tidied draft
 * to the mutation, with closing as its follow-up.
 */
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { IconField } from '#/ui/iconPicker/IconField.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import type { IssueProject } from '../records.ts';
import { type ProjectBody, projectBody, useSaveProject } from './client.ts';

export function IssueProjectDialog({
  project,
  onClose,
}: {
  project?: IssueProject;
  onClose: () => void;
}) {
  // Only the draft of a new project gets a name to be kept under.
  const form = useForm<ProjectBody>(
    project ? projectBody(project) : { name: '', key: '', icon: null, color: null },
    { keptAs: project ? undefined : 'new issue project' },
  );
  const { draft, from, change } = form;
  // An absent key counts as empty text, which the pattern below accepts and the save turns back
  // into undefined. "HOME" passes too, but "A" is too short.
  const { key = '' } = draft;
  // Trimmed apart from the draft, so a space typed between two words isn't removed at once.
  const name = draft.name.trim();
  const saving = useSaveProject(project, { form });
  return (
    <FormDialog
      open
      title={project ? 'Edit project' : 'New project'}
      submitLabel={project ? 'Save project' : 'Create project'}
      canSubmit={name !== '' && /^([A-Z0-9]{2,8})?$/.test(key)}
      saving={saving}
      failed="Could not save this project."
      onSubmit={() =>
        saving.mutate({ from, to: { ...draft, name, key: key || undefined } }, onClose)
      }
      onClose={onClose}
    >
      <TextInput
        autoFocus
        label="Project name"
        maxLength={255}
        value={draft.name}
        onChange={(typed) => change({ name: typed })}
      />
      <IconField
        label="Icon & color"
        context="issues"
        fallback="icon:folder"
        allowRemove
        icon={draft.icon}
        color={draft.color}
        onChange={change}
      />
      <TextInput
        label="Key"
        maxLength={8}
        autoCapitalize="characters"
        helperText="2–8 uppercase letters or digits. Changing the key changes its issues’ identifiers."
        value={key}
        onChange={(typed) => change({ key: typed.toUpperCase() })}
      />
    </FormDialog>
  );
}
