import { type FormEvent, useRef, useState } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';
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
} from './client.ts';
import { IssueMarkdown } from './IssueMarkdown.tsx';
import page from './issue.module.css';
import { withQuote } from './texts.ts';

/** What happened to the issue, with its comments in their place. */
export function IssueActivitySection({ issue }: { issue: Issue }) {
  const activity = useIssueActivity(issue.id);
  const comments = useComments(issue);
  const attachments = useAttachments(issue).data;
  const sending = useAddComment(issue);
  const box = useRef<HTMLTextAreaElement>(null);
  const [{ text, quote }, setTyped] = useState({ text: '', quote: '' });
  const [replyTo, setReplyTo] = useState<number | null>(null);

  const send = (event: FormEvent) => {
    event.preventDefault();
    const onSuccess = () => {
      // What was typed while it was sent is the start of the next one.
      setTyped((now) => ({
        text: now.text.startsWith(text) ? now.text.slice(text.length) : now.text,
        quote: '',
      }));
      setReplyTo(null);
    };
    sending.mutate({ body: text, reply_to_id: replyTo }, { onSuccess });
  };
  const reply = (comment: IssueComment) => {
    setTyped(withQuote(text, comment.body, quote));
    setReplyTo(comment.id);
    box.current?.focus({ preventScroll: true });
    box.current?.scrollIntoView({ block: 'center' });
  };

  const bodyOf = (entry: IssueActivity) => {
    const { comment_id, attachment_id } = entry.details;
    const comment =
      entry.kind === 'comment_added' && comments.data?.find(({ id }) => id === comment_id);
    const attachment =
      entry.kind === 'attachment_added' && attachments?.find(({ id }) => id === attachment_id);
    return comment ? (
      <>
        <IssueMarkdown source={comment.body} />
        <CommentActions issueId={issue.id} comment={comment} onReply={() => reply(comment)} />
      </>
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
          onChange={(typed) => setTyped({ text: typed, quote })}
        />
        <div className={look.controls}>
          <p className={classes(look.small, page.hint)}>Markdown supported</p>
          {replyTo !== null && (
            <Button variant="ghost" size="sm" onClick={() => setReplyTo(null)}>
              Cancel reply
            </Button>
          )}
          <Button
            type="submit"
            variant="ghost"
            size="sm"
            disabled={text.trim() === ''}
            loading={sending.isPending}
          >
            Add comment
          </Button>
        </div>
        <WriteFailure write={sending}>Could not add this comment. Try again.</WriteFailure>
      </form>
      {(activity.isPending || comments.isPending) && <LoadingLine>Loading activity…</LoadingLine>}
      <WriteFailure error={activity.error ?? comments.error}>Could not load activity.</WriteFailure>
      <ActivityList read={activity}>{bodyOf}</ActivityList>
    </section>
  );
}

function ActivityImage({ attachment }: { attachment: IssueAttachment }) {
  const { url } = useIssueAttachmentBlob(attachment);
  return url && <img className={styles.image} src={url} alt={attachment.name} />;
}

interface CommentActionsProps {
  issueId: number;
  comment: IssueComment;
  onReply: () => void;
}

function CommentActions({ issueId, comment, onReply }: CommentActionsProps) {
  const deleting = useRemoveFromIssue(issueId, 'comments', comment.id);
  return (
    <>
      <div className={styles.actions}>
        <Button variant="ghost" size="sm" className={look.bare} onClick={onReply}>
          Reply
        </Button>
        <Button
          variant="ghost"
          size="sm"
          className={look.bare}
          busy={deleting.isPending}
          onClick={() => deleting.mutate()}
        >
          Delete comment
        </Button>
      </div>
      <WriteFailure write={deleting}>Could not delete this comment.</WriteFailure>
    </>
  );
}
