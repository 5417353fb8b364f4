/*
 * Saves the text of a reply that can no longer be sent, by letting the user copy or discard it. It
 * reads the same stored form as the reply box, found by the reflection's id, and disappears once
 * that text is empty.
 */
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Notice } from '#/ui/kit/Notice.tsx';
import { CopyButton } from '#/ui/page/CopyButton.tsx';
import shared from '../journal.module.css';
import type { ReflectionSession } from '../records.ts';
import styles from './reflection.module.css';
import { useReplyForm } from './useReply.ts';

/** Nothing can be added to a reflection that was already kept, but unsent text stays available. */
export function UnsentReply({ reflection }: { reflection: ReflectionSession }) {
  const { draft, discard } = useReplyForm(reflection.id);
  const { text } = draft;
  // White space alone isn't worth a warning. The check uses a trimmed copy, so the text is shown
  // and copied exactly as it was typed.
  if (!text.trim()) return null;
  return (
    <>
      <Notice tone="warning">
        <div className={classes(shared.row, shared.inNotice)}>
          <span className={shared.rest}>
            This reflection was kept before your last reply was sent.
          </span>
          <div className={shared.row}>
            <CopyButton asButton label="Copy reply" text={text} />
            <Button variant="ghost" size="sm" onClick={discard}>
              Discard reply
            </Button>
          </div>
        </div>
      </Notice>
      <div className={styles.answer}>
        <p>{text}</p>
      </div>
    </>
  );
}
