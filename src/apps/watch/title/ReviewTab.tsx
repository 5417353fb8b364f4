import { useState } from 'react';
import { afterSaving, rememberDrafts } from '#/api/drafts.ts';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { MarkdownView } from '#/ui/markdown/MarkdownView.tsx';
import { longestReview, type WatchEntry } from '../records.ts';
import text from '../text.module.css';
import type { TitleSaveQueue } from '../useTitleSaveQueue.ts';
import styles from './WatchTitlePage.module.css';

interface ReviewProps {
  entry: WatchEntry;
  queue: TitleSaveQueue;
}

export function ReviewTab({ entry, queue }: ReviewProps) {
  const { id, review } = entry;
  const writing = useDraft({ review }, `review:${id}`);
  const [isEditing, setEditing] = useState(writing.draft.review !== review);
  if (isEditing)
    return <ReviewEditor writing={writing} queue={queue} onClose={() => setEditing(false)} />;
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

interface EditorProps extends Pick<ReviewProps, 'queue'> {
  writing: ReturnType<typeof useDraft<Pick<WatchEntry, 'review'>>>;
  onClose: () => void;
}

function ReviewEditor({ writing, queue, onClose }: EditorProps) {
  const { draft, from, change, endWith } = writing;
  const { review } = draft;
  const [view, setView] = useState('write');
  const [saveFailed, setSaveFailed] = useState(false);

  const close = endWith(onClose);
  const save = async () => {
    const edit = { from: from.review, to: review };
    rememberDrafts(edit);
    setSaveFailed(false);
    if (await queue.review(edit)) afterSaving(edit, close);
    else setSaveFailed(true);
  };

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
            onChange={(text) => change({ review: text })}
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
      {saveFailed && (
        <Notice tone="error">
          {queue.error} Your draft is still here; copy it before reloading to resolve a conflict.
        </Notice>
      )}
      <div className={styles.row}>
        <Button busy={queue.pending} onClick={save}>
          Save review
        </Button>
        <Button variant="ghost" onClick={close}>
          Cancel
        </Button>
      </div>
    </div>
  );
}
