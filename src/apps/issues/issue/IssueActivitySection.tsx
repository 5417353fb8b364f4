/*
 * Draws an issue's history as one list, in which comments can be written, answered and deleted.
 * Comments, activity entries and attachments are read separately: an entry carries only ids in its
 * details, and `bodyOf` joins it to the comment or image it speaks of. A comment still being sent
 * has no entry yet, so `withComment` folds it into the entries just before they are drawn. The
 * form's draft holds the text, the quote and the reply target together, and the Reply button of a
 * comment writes into that same draft.
 */
import { type FormEvent, useRef } from 'react';
import { errorText } from '#/api/ApiError.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useAtRest } from '#/ui/page/rest.ts';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { ActivityList } from '../activity/ActivityList.tsx';
import styles from '../activity/activity.module.css';
import { activityEntryText } from '../activity/activityTexts.ts';
import { useIssueActivity } from '../client.ts';
import look from '../issues.module.css';
import type { Issue, IssueActivity, IssueAttachment, IssueComment } from '../records.ts';
import { isImage } from './AttachmentCard.tsx';
import {
  useAddComment,
  useAttachments,
  useComments,
  useIssueAttachmentBlob,
  useRemoveFromIssue,
  withComment,
} from './client.ts';
import { IssueMarkdown } from './IssueMarkdown.tsx';
import page from './issue.module.css';
import { withQuote } from './texts.ts';

/** The issue's activity and comments in order of time. */
export function IssueActivitySection({ issue }: { issue: Issue }) {
  const read = useComments(issue);
  const activity = useIssueActivity(issue.id);
  // Empty while the comments load or when they failed, so the lookups below need no check.
  // `Loaded` is given `read.data` itself, because this default would make loading look like an
  // issue without comments.
  const comments = read.data ?? [];
  // The server adds their entries.
  const coming = comments.filter(({ id }) => isUnsaved(id));
  // A deleted comment leaves its room while the next ones are being pressed.
  const { atRest, area } = useAtRest(comments);
  // One message stands for both reads. If both fail, the activity's error gives the text.
  const failure = activity.error ?? read.error;
  // The section doesn't wait for these. Until they are there, the entry of an added image shows
  // just its text.
  const attachments = useAttachments(issue).data;
  const box = useRef<HTMLTextAreaElement>(null);
  // `keptAs` carries the issue id, so the drafts of two issues don't share a name. A `replyTo` of
  // null means a plain comment.
  const form = useForm(
    { text: '', quote: '', replyTo: null as number | null },
    { keptAs: `comment on issue ${issue.id}`, staysOpen: true },
  );
  const { draft, change } = form;
  const { text, quote } = draft;
  // `every` is true for an empty list, so the target also counts as gone once the last comment was
  // deleted. While the comments load this is undefined, and the target from the draft stays.
  const isGone = read.data?.every(({ id }) => id !== draft.replyTo);
  // The draft keeps its old id. Sending and the "Cancel reply" button go by this value, so an
  // answer to a deleted comment goes out as a plain one.
  const replyTo = isGone ? null : draft.replyTo;
  const sending = useAddComment(issue, { form });

  // Without `preventDefault` the browser would submit the form itself and reload the page. The
  // body is sent untrimmed; text of white space alone is held back by the disabled button.
  const send = (event: FormEvent) => {
    event.preventDefault();
    sending.mutate({ body: text, reply_to_id: replyTo });
  };
  // What `withQuote` returns and the new target go into the draft in one change, so the quoted
  // words and the comment being answered stay together.
  const reply = (comment: IssueComment) => {
    change({ ...withQuote(text, comment.body, quote), replyTo: comment.id });
    // Focusing would scroll the page by itself. `preventScroll` leaves that to the next call,
    // which puts the box in the middle.
    box.current?.focus({ preventScroll: true });
    box.current?.scrollIntoView({ block: 'center' });
  };

  // Chooses what an entry shows: the comment with its buttons, or a line of text with the picture
  // below it if an image was added. An added comment found in neither list falls back to the line
  // of text.
  const bodyOf = (entry: IssueActivity) => {
    const { comment_id, attachment_id } = entry.details;
    const isOfEntry = ({ id }: IssueComment) => entry.kind === 'comment_added' && id === comment_id;
    const isThere = comments.some(isOfEntry);
    // The `atRest` comments are asked only when the current ones lack it. Such a comment is drawn
    // as gone and inert, so its buttons can't be pressed a second time. A comment still unsaved is
    // inert as well, since its id isn't yet one to reply to or delete by.
    const comment = (isThere ? comments : atRest).find(isOfEntry);
    const attachment =
      entry.kind === 'attachment_added' && attachments?.find(({ id }) => id === attachment_id);
    return comment ? (
      <div
        className={classes(styles.comment, !isThere && styles.gone)}
        inert={!isThere || isUnsaved(comment.id)}
      >
        <IssueMarkdown source={comment.body} />
        <CommentActions issueId={issue.id} comment={comment} onReply={() => reply(comment)} />
      </div>
    ) : (
      <>
        <p className={look.muted}>{activityEntryText(entry)}</p>
        {attachment && isImage(attachment) && <ActivityImage attachment={attachment} />}
      </>
    );
  };

  return (
    <section className={look.stack} aria-label="Activity">
      <h2 className={look.heading}>Activity</h2>
      <form className={look.stack} onSubmit={send}>
        <TextArea
          ref={box}
          aria-label="Comment"
          placeholder="Write a comment…"
          rows={3}
          maxLength={20_000}
          value={text}
          onChange={(typed) => change({ text: typed })}
        />
        <div className={look.controls}>
          <p className={classes(look.small, page.hint)}>Markdown supported</p>
          <Button
            type="submit"
            variant="ghost"
            size="sm"
            className={forms.last}
            disabled={text.trim() === ''}
            loading={sending}
          >
            Add comment
          </Button>
          {replyTo !== null && (
            <Button variant="ghost" size="sm" onClick={() => change({ replyTo: null })}>
              Cancel reply
            </Button>
          )}
          <CancelButton form={form} size="sm" />
        </div>
        <SaveFailure saving={sending}>Could not add this comment. Try again.</SaveFailure>
      </form>
      <Loaded
        read={{
          data: read.data && activity.data,
          isError: Boolean(failure),
          // Reads both again, even if only one of them failed.
          refetch: () => [activity, read].map((one) => one.refetch()),
        }}
        loading="Loading activity…"
        failed={errorText(failure, 'Could not load activity.')}
      >
        {(entries) => (
          <div ref={area}>
            <ActivityList read={{ ...activity, data: coming.reduce(withComment, entries) }}>
              {bodyOf}
            </ActivityList>
          </div>
        )}
      </Loaded>
    </section>
  );
}

/**
 * Draws nothing until the blob has a URL.
 */
function ActivityImage({ attachment }: { attachment: IssueAttachment }) {
  const { url } = useIssueAttachmentBlob(attachment);
  return url && <img className={styles.image} src={url} alt={attachment.name} />;
}

interface CommentActionsProps {
  issueId: number;
  comment: IssueComment;
  onReply: () => void;
}

/**
 * Each comment has a deletion of its own, so a failure appears under the comment it concerns.
 */
function CommentActions({ issueId, comment, onReply }: CommentActionsProps) {
  const failed = 'Could not delete this comment.';
  const deleting = useRemoveFromIssue(issueId, 'comments', comment.id, failed);
  return (
    <>
      <div className={styles.actions}>
        <Button variant="ghost" size="sm" className={look.bare} onClick={onReply}>
          Reply
        </Button>
        <Button variant="ghost" size="sm" className={look.bare} onClick={() => deleting.mutate()}>
          Delete comment
        </Button>
      </div>
      <SaveFailure saving={deleting}>{failed}</SaveFailure>
    </>
  );
}
