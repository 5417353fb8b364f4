/*
 * Creates, edits or deletes a project in a dialog. The form keeps a draft next to the values it
 * started from, and submitting passes both to useSaveProject, which decides by project and chats
 * whether to change a project, create one, or create one and move chats into it. Saving and
 * deleting are separate operations under one busy flag, so neither starts while the other runs,
 * and the dialog can't be closed meanwhile. On success the caller's onSaved or onDeleted runs
 * before onClose.
 */
import { type FormEvent, useId } from 'react';
import { useIsBusy } from '#/api/waiting.ts';
import { Dialog, DialogClose, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { LeftOverText } from '#/ui/fields/LeftOverText.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { IconField } from '#/ui/iconPicker/IconField.tsx';
import { normalizeIconReference } from '#/ui/icons/iconReference.ts';
import { paletteIndex, paletteKey } from '#/ui/icons/palette.ts';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useDeleteProject, useSaveProject } from './client.ts';
import {
  type ChatProject,
  defaultProjectIcon,
  longestInstructions,
  type ProjectFields,
} from './records.ts';

/**
 * If project is given, chats has no effect on what is saved, because useSaveProject looks at
 * project first.
 */
interface ProjectEditorDialogProps {
  /** Leave it out to create a project. */
  project?: ChatProject | undefined;
  /** Move to the new project. */
  chats?: readonly string[];
  /** With the id for one who has waited for it: not if the save itself waits for the network. */
  onSaved?: ((id?: string) => void) | undefined;
  onDeleted?: () => void;
  onClose: () => void;
}

export function ProjectEditorDialog({
  project,
  chats,
  onSaved,
  onDeleted,
  onClose,
}: ProjectEditorDialogProps) {
  // Ties the Save button to the form: it sits in the footer, outside the form element, and submits
  // it through this id.
  const formId = useId();
  // Drafts are kept per project id, while all new projects share one key.
  const form = useForm(
    formOf(project),
    project
      ? { keptAs: `project:${project.id}`, texts: ['description', 'instructions'] }
      : { keptAs: 'new project' },
  );
  const { draft: fields, from, change } = form;
  const save = useSaveProject(project, form, chats);
  const leave = () => {
    onDeleted?.();
    onClose();
  };
  const remove = useDeleteProject();
  const isBusy = useIsBusy(save, remove);
  const end = (id?: string) => {
    onSaved?.(id);
    onClose();
  };
  // A name of only spaces counts as missing. The Save button is merely aria-disabled then and can
  // still be pressed, which is why submit checks again.
  const hasName = fields.name.trim() !== '';

  const submit = (event: FormEvent) => {
    event.preventDefault();
    // React events bubble through portals to the parent components, so a form around this dialog
    // would otherwise receive this submit too.
    event.stopPropagation();
    if (!hasName || isBusy) return;
    // Clears the message of an earlier failed delete, so that the footer doesn't show it beside
    // the outcome of this save. Deleting does the same the other way round.
    remove.reset();
    save.mutate({ from, to: fields }, (saved) => end(saved?.id));
  };

  // The dialog is open for as long as it is mounted, so closing is up to the parent through
  // onClose. Cancel also discards the draft; closing through onOpenChange doesn't call discard.
  return (
    <Dialog open saving={remove} onOpenChange={() => isBusy || onClose()}>
      <DialogContent
        title={project ? 'Edit project' : 'New project'}
        description="Organize chats and give Ostrel instructions for every turn."
        canClose={!isBusy}
        footer={
          <div className={forms.formStack}>
            <SaveFailure saving={save}>{failureOf(chats)}</SaveFailure>
            <SaveFailure saving={remove}>Could not delete the project.</SaveFailure>
            <div className={forms.formActions}>
              <Button
                type="submit"
                form={formId}
                className={forms.last}
                busy={isBusy}
                aria-disabled={!hasName}
              >
                Save
              </Button>
              <DialogClose disabled={isBusy} onClick={form.discard}>
                Cancel
              </DialogClose>
            </div>
          </div>
        }
      >
        <form id={formId} className={forms.formStack} noValidate onSubmit={submit}>
          {project && (
            <div className={forms.last}>
              <Button
                variant="ghost"
                size="sm"
                busy={isBusy}
                onClick={() => {
                  save.reset();
                  remove.mutate(project, leave);
                }}
              >
                Delete project (chats go to Unfiled)
              </Button>
            </div>
          )}
          <ProjectForm fields={fields} onChange={change} />
          <LeftOverText form={form} />
        </form>
      </DialogContent>
    </Dialog>
  );
}

/**
 * With chats, the user was moving them, so the text speaks of that: three chats give "Could not
 * move chats.", one gives "Could not move this chat."
 */
function failureOf(chats: readonly string[] | undefined): string {
  if (!chats) return 'Could not save the project. Please try again.';
  return chats.length > 1 ? 'Could not move chats.' : 'Could not move this chat.';
}

/**
 * Fills every field, so the inputs have a value from the first render. The color goes through its
 * palette index and back, which gives the form the same kind of key that the picker's changes
 * produce.
 */
const formOf = (project: ChatProject | undefined): ProjectFields => ({
  name: project?.name ?? '',
  icon: normalizeIconReference(project?.icon) ?? defaultProjectIcon,
  color: project ? paletteKey(paletteIndex(project.color)) : '0',
  description: project?.description ?? '',
  instructions: project?.instructions ?? '',
});

interface ProjectFormProps {
  fields: ProjectFields;
  /**
   * Takes just the fields that changed; the others stay as they are in the draft.
   */
  onChange: (changed: Partial<ProjectFields>) => void;
}

/**
 * Removing the icon puts the default one back, so the draft is never without an icon, and removal
 * isn't offered while the default is set. Icon and color arrive together and are changed in one
 * step.
 */
function ProjectForm({ fields, onChange }: ProjectFormProps) {
  return (
    <>
      <FormField label="Name">
        <TextInput
          required
          autoFocus
          maxLength={120}
          value={fields.name}
          onChange={(name) => onChange({ name })}
        />
      </FormField>
      <IconField
        label="Icon & color"
        context="chat"
        fallback={defaultProjectIcon}
        icon={fields.icon}
        color={fields.color}
        allowRemove={fields.icon !== defaultProjectIcon}
        onChange={({ icon, color }) =>
          onChange({ icon: icon ?? defaultProjectIcon, color: paletteKey(color) })
        }
      />
      <FormField label="Description">
        <TextArea
          rows={2}
          maxLength={2000}
          value={fields.description}
          onChange={(description) => onChange({ description })}
        />
      </FormField>
      <FormField label="Instructions">
        <TextArea
          rows={4}
          maxLength={longestInstructions}
          value={fields.instructions}
          onChange={(instructions) => onChange({ instructions })}
        />
      </FormField>
    </>
  );
}
