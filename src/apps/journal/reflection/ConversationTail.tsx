import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Notice } from '#/ui/kit/Notice.tsx';
import shared from '../journal.module.css';
import { isQuestionOwed, type ReflectionSession } from '../records.ts';
import { ReflectionProgress } from './ReflectionProgress.tsx';
import { isPendingTurn, type ReflectionController } from './useReflectionSession.ts';

interface ConversationTailProps {
  session: ReflectionSession;
  controller: ReflectionController;
}

/** Shown in the place of the next question. */
export function ConversationTail({ session, controller }: ConversationTailProps) {
  const { phase, startedAt = 0, error } = controller.state;
  if (phase === 'askingQuestion') {
    return <ReflectionProgress startedAt={startedAt} onStop={controller.stop} />;
  }
  const isSaved = isQuestionOwed(session) && !session.turns.some(isPendingTurn);
  if (!error && !isSaved) return null;
  return (
    <Notice tone={error ? 'error' : 'info'}>
      <div className={classes(shared.row, shared.inNotice)}>
        <span className={shared.rest}>{error ?? 'Your reply is saved.'}</span>
        <Button variant="ghost" size="sm" onClick={controller.retry}>
          Ask again
        </Button>
      </div>
    </Notice>
  );
}
