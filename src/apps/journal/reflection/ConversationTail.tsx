/*
 * Decides what stands at the end of the conversation: progress with a way to stop it, a notice, or
 * nothing. There are two separate waits, one for a reply being sent and one for a question that
 * the controller asks for, and each is stopped in its own way.
 */
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Notice } from '#/ui/kit/Notice.tsx';
import shared from '../journal.module.css';
import { isQuestionOwed, type ReflectionSession } from '../records.ts';
import { stopReply } from './client.ts';
import { ReflectionProgress } from './ReflectionProgress.tsx';
import type { ReflectionController } from './useReflectionSession.ts';
import type { ReplyToSend } from './useReply.ts';

interface ConversationTailProps {
  session: ReflectionSession;
  controller: ReflectionController;
  reply: ReplyToSend;
}

/** Shown in the place of the next question. */
export function ConversationTail({ session, controller, reply }: ConversationTailProps) {
  // A reply on its way is aborted by its session id through client.ts, because the controller
  // didn't start that request.
  if (reply.isAsking) return <ReflectionProgress onStop={() => stopReply(session.id)} />;
  const { phase } = controller.state;
  if (phase === 'askingQuestion') return <ReflectionProgress onStop={controller.stop} />;
  const error = controller.state.error ?? reply.error;
  const isOwed = isQuestionOwed(session);
  // A question can be owed without an error, for example when the page is opened on a conversation
  // that ends with a reply. An error without an owed question is shown without "Ask again".
  if (!error && !isOwed) return null;
  return (
    <Notice tone={error ? 'error' : 'info'}>
      <div className={classes(shared.row, shared.inNotice)}>
        <span className={shared.rest}>{error ?? 'Your reply is saved.'}</span>
        {isOwed && (
          <Button variant="ghost" size="sm" onClick={controller.retry}>
            Ask again
          </Button>
        )}
      </div>
    </Notice>
  );
}
