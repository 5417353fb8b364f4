/*
 * Switches between reading a title's review and editing it. ReviewTab creates the form and passes
 * it down to ReviewEditor, so the draft belongs to the outer component and the editor can be
 * closed and opened around it. In the editor, the write and preview views both read that one
 * draft, and saving sends it together with the value the form started from. The editor hands its
 * own closing to the save as a callback, so pressing the button doesn't close it at once, and a
 * failure can still be shown next to the text.
 */
import { useState } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { LeftOverText } from '#/ui/fields/LeftOverText.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { MarkdownView } from '#/ui/markdown/MarkdownView.tsx';
import { useSaveReview } from '../client.ts';
import { longestReview, type WatchEntry } from '../records.ts';
import text from '../text.module.css';
import styles from './WatchTitlePage.module.css';

export function ReviewTab({ entry }: { entry: WatchEntry }) {
  const { id, review } = entry;
  // The id is part of the name, so that text kept for one title isn't offered for another. The
  // call must stay above the early return below, because React needs the same hooks in the same
  // order on each render.
  const form = useForm({ review }, { keptAs: `review: ${id}`, texts: ['review'] });
  // The left-over flag only sets the starting state: a draft kept from before opens the editor at
  // once, and a later change of the flag neither opens nor closes it.
  const [isEditing, setEditing] = useState(form.isLeftOver);
  if (isEditing) {
    return <ReviewEditor entry={entry} form={form} onClose={() => setEditing(false)} />;
  }
  return (
    <div className={styles.tab}>
      {review ? (
        <>
          <h2 className="visuallyHidden">Your review</h2>
          <MarkdownView source={review} />
        </>
      ) : (
        <p className={text.quiet}>No review yet.</p>
      )}
      <Button variant="ghost" className={styles.start} onClick={() => setEditing(true)}>
        {review ? 'Edit review' : 'Write a review'}
      </Button>
    </div>
  );
}

const views = [
  { value: 'write', label: 'Write' },
  { value: 'preview', label: 'Preview' },
];

interface EditorProps {
  entry: WatchEntry;
  /**
   * Derived from the hook's own return type, narrowed to a form whose one field is the review.
   */
  form: ReturnType<typeof useForm<Pick<WatchEntry, 'review'>>>;
  onClose: () => void;
}

function ReviewEditor({ entry, form, onClose }: EditorProps) {
  const saving = useSaveReview(entry, { form });
  const failure = useFailureText(saving, 'Could not save.');
  // Taken from the draft and not from the entry, so the preview shows text that isn't saved yet,
  // and switching views loses nothing although the text area is unmounted.
  const { review } = form.draft;
  // Held here, so opening the editor again starts with writing.
  const [view, setView] = useState('write');

  return (
    <div className={styles.tab}>
      <ChoiceButtons
        label="Review editor"
        hideLabel
        options={views}
        value={view}
        onChange={setView}
      />
      {view === 'write' ? (
        <FormField
          label="Your review"
          hint="Markdown supports headings, emphasis, lists, and links."
        >
          <TextArea
            autoFocus
            rows={9}
            maxLength={longestReview}
            value={review}
            onChange={(text) => form.change({ review: text })}
          />
        </FormField>
      ) : (
        <section className={styles.preview} aria-label="Review preview">
          {review ? (
            <MarkdownView source={review} />
          ) : (
            <p className={text.quiet}>Nothing to preview.</p>
          )}
        </section>
      )}
      <LeftOverText form={form} />
      {failure && (
        <Notice tone="error">
          {failure} Your draft is still here; copy it before reloading to resolve a conflict.
        </Notice>
      )}
      <div className={styles.row}>
        <Button
          busy={saving}
          onClick={() => saving.mutate({ from: form.from, to: form.draft }, onClose)}
        >
          Save review
        </Button>
        <CancelButton form={form} onClose={onClose} />
      </div>
    </div>
  );
}
