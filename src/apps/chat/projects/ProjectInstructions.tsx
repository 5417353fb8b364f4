/*
 * Shows a project's instructions and lets the user edit them, in two layouts: a section that swaps
 * the text for an editor in place, and a row that opens the same editor in a sheet. Each layout
 * holds only whether the editor is open. The editor owns the draft, saves it through
 * useSaveProject and calls onDone to be closed.
 */
import { ChevronRight, Pencil, Plus, ScrollText } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { Dialog, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { LeftOverText } from '#/ui/fields/LeftOverText.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useSaveProject } from './client.ts';
import styles from './ProjectInstructions.module.css';
import { type ChatProject, longestInstructions } from './records.ts';

const whatTheyDo = 'Every chat in this project follows these, from its next message.';

/** Beside the list, on a wide screen. */
export function ProjectInstructions({ project }: { project: ChatProject }) {
  const [isEditing, setEditing] = useState(false);
  // Instructions of only spaces count as none, so the section offers to add some instead of
  // showing an empty paragraph.
  const text = project.instructions.trim();
  const edit = () => setEditing(true);
  return (
    <section className={styles.section}>
      <header>
        <h2>Instructions</h2>
        {text && !isEditing && (
          <IconButton label="Edit instructions" onClick={edit}>
            <Pencil size={16} aria-hidden="true" />
          </IconButton>
        )}
      </header>
      {isEditing && (
        <>
          <p className={styles.note}>{whatTheyDo}</p>
          <ProjectInstructionsEditor project={project} onDone={() => setEditing(false)} />
        </>
      )}
      {!isEditing && text && <p className={styles.text}>{text}</p>}
      {!isEditing && !text && (
        <>
          <p className={styles.note}>
            What should every chat here know? Your preferences, what to skip, where your lists live.
          </p>
          <div>
            <Button variant="ghost" size="sm" onClick={edit}>
              <Plus size={16} aria-hidden="true" />
              Add instructions
            </Button>
          </div>
        </>
      )}
    </section>
  );
}

/** Above the list, where there is no space beside it. */
export function ProjectInstructionsSheet({ project }: { project: ChatProject }) {
  // The row previews the first line: "Be brief.\nNo lists." shows "Be brief." Blank instructions
  // split into one empty string, which is falsy, so the row shows "Add".
  const [open, setOpen] = useState(false);
  return (
    <Dialog open={open} onOpenChange={setOpen}>
      <button
        type="button"
        className={styles.row}
        aria-haspopup="dialog"
        onClick={() => setOpen(true)}
      >
        <ScrollText size={16} strokeWidth={1.75} aria-hidden="true" />
        Instructions <span>{project.instructions.trim().split('\n')[0] || 'Add'}</span>
        <ChevronRight size={16} aria-hidden="true" />
      </button>
      <DialogContent sheet title="Instructions" description={whatTheyDo}>
        <ProjectInstructionsEditor project={project} onDone={() => setOpen(false)} />
      </DialogContent>
    </Dialog>
  );
}

interface ProjectInstructionsEditorProps {
  project: ChatProject;
  /**
   * Called after a successful save and when Cancel closes the editor.
   */
  onDone: () => void;
}

function ProjectInstructionsEditor({ project, onDone }: ProjectInstructionsEditorProps) {
  // This key differs from the one in the project dialog, so a draft left here and one left there
  // are kept apart. Both layouts use the same key for a project.
  const form = useForm(
    { instructions: project.instructions },
    { keptAs: `instructions:${project.id}`, texts: ['instructions'] },
  );
  const text = form.draft.instructions;
  const save = useSaveProject(project, form);
  // Only the instructions are in this edit, so the project's name, icon and other fields are not
  // part of what is saved. Emptying the box saves an empty string, which removes the instructions.
  const submit = (event: FormEvent) => {
    event.preventDefault();
    save.mutate({ from: form.from, to: { instructions: text.trim() } }, onDone);
  };
  // The counter measures the text as typed, before trimming, in UTF-16 units. The maxLength of the
  // box counts the same way, so the two reach the limit together.
  return (
    <form className={styles.editor} onSubmit={submit}>
      <LeftOverText form={form} />
      <TextArea
        aria-label="Project instructions"
        placeholder="Your taste, what to skip, where your lists live…"
        autoFocus
        rows={9}
        maxLength={longestInstructions}
        value={text}
        onChange={(instructions) => form.change({ instructions })}
      />
      <SaveFailure saving={save}>Could not save the instructions. Please try again.</SaveFailure>
      <div className={forms.formActions}>
        <span className={styles.counter}>
          {text.length.toLocaleString()} / {longestInstructions.toLocaleString()}
        </span>
        <Button type="submit" size="sm" className={forms.last} busy={save}>
          Save
        </Button>
        <CancelButton form={form} size="sm" onClose={onDone} />
      </div>
    </form>
  );
}
