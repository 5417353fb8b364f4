/*
 * Shows an issue's title or its description and swaps it in place for a form once the user presses
 * it or its edit button. The outer component owns nothing but whether the form is open. The form
 * takes its starting text from the issue, keeps the draft, and sends the old and the new text
 * together as one edit. Its onClose leads back to the outer component, which then draws the issue
 * as it stands.
 */
import { Pencil } from 'lucide-react';
import { type FormEvent, useEffect, useRef, useState } from 'react';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { LeftOverText } from '#/ui/fields/LeftOverText.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import look from '../issues.module.css';
import type { Issue } from '../records.ts';
import { useSaveText } from './client.ts';
import { IssueMarkdown } from './IssueMarkdown.tsx';
import styles from './issue.module.css';

interface IssueTextEditorProps {
  issue: Issue;
  /** Edits the title instead of the description. */
  titleOnly?: boolean;
  /** Shown instead of the description. */
  source?: string;
  editLabel?: string;
  /** Shows only the edit button. */
  editOnly?: boolean;
}

export function IssueTextEditor({
  issue,
  titleOnly,
  source,
  editLabel,
  editOnly,
}: IssueTextEditorProps) {
  // Starts undefined, not false, so that the effect can tell a form that was closed from one that
  // was never opened. With false, the button could take the focus when the page appears.
  const [isEditing, setIsEditing] = useState<boolean>();
  const button = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    // Closing removes the focused field, and the browser then falls back to the body. Only in that
    // case does the button get the focus, so a user who has already moved elsewhere isn't pulled
    // back.
    if (isEditing === false && document.activeElement === document.body) button.current?.focus();
  }, [isEditing]);
  // The title and the edit button share these props. One ref is enough because only one of the two
  // is drawn at a time.
  const edit = { ref: button, onClick: () => setIsEditing(true) };
  // An empty source is kept by ?? and draws no text at all, while an empty description gets the
  // placeholder through ||.
  const shown = source ?? (issue.description || 'No description yet.');

  return (
    <section
      className={classes(look.stack, titleOnly && styles.title)}
      aria-label={titleOnly ? 'Issue title' : 'Description'}
    >
      {isEditing ? (
        <TextForm issue={issue} titleOnly={titleOnly} onClose={() => setIsEditing(false)} />
      ) : titleOnly && !editOnly ? (
        <h1>
          <button type="button" {...edit}>
            {issue.name}
          </button>
        </h1>
      ) : (
        <>
          {!editOnly && shown && <IssueMarkdown source={shown} />}
          <Button variant="ghost" size="sm" className={look.start} {...edit}>
            <Pencil size={14} aria-hidden="true" />
            {editLabel ?? (issue.description ? 'Edit' : 'Add a description')}
          </Button>
        </>
      )}
    </section>
  );
}

function TextForm({ issue, titleOnly, onClose }: IssueTextEditorProps & { onClose: () => void }) {
  const field = titleOnly ? 'name' : 'description';
  const form = useForm(
    { text: issue[field] },
    titleOnly ? {} : { keptAs: `description of issue ${issue.id}`, texts: ['text'] },
  );
  const { draft, from, change } = form;
  const saving = useSaveText(issue, { form });
  // A title of "  Fix  " is saved as "Fix", and one of spaces alone becomes empty and can't be
  // saved. A description is sent exactly as typed and may be empty, which clears it.
  const text = titleOnly ? draft.text.trim() : draft.text;
  const canSave = !titleOnly || text !== '';
  const save = (event: FormEvent) => {
    event.preventDefault();
    // The edit names one field only, such as from { name: "Old" } to { name: "New" }. useSaveText
    // relies on this to tell a title from a description in its failure message.
    if (canSave) saving.mutate({ from: { [field]: from.text }, to: { [field]: text } }, onClose);
  };
  const box = {
    autoFocus: true,
    value: draft.text,
    onChange: (typed: string) => change({ text: typed }),
  };
  return (
    <form className={look.stack} onSubmit={save}>
      <LeftOverText form={form} />
      {titleOnly ? (
        <TextInput aria-label="Issue title" maxLength={255} {...box} />
      ) : (
        <TextArea aria-label="Description" rows={12} maxLength={20_000} {...box} />
      )}
      <SaveFailure saving={saving}>Could not save this change.</SaveFailure>
      <div className={look.controls}>
        <p className={classes(look.small, styles.hint)}>
          {!titleOnly && 'Markdown supported · write #OST-18 to link an issue'}
        </p>
        <Button type="submit" size="sm" className={forms.last} disabled={!canSave} loading={saving}>
          {titleOnly ? 'Save' : 'Save description'}
        </Button>
        <CancelButton form={form} size="sm" onClose={onClose} />
      </div>
    </form>
  );
}
