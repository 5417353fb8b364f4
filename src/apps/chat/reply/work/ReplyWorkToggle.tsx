/*
 * Sums up a finished reply in one line and draws its steps below while it is open. The parent owns
 * the open state, and a press only calls `onToggle`. ReplyProgress is mounted only while open and
 * gets no `live`, so it draws the finished form, and folding discards what was chosen or unfolded
 * inside it.
 */
import { ChevronRight } from 'lucide-react';
import { plural } from '#/ui/kit/plural.ts';
import { formatReplyDuration } from '../durations.ts';
import { isSavingTool } from '../tools.ts';
import { type AssistantTurn, loadedSkills } from '../turns.ts';
import { ReplyProgress } from './ReplyProgress.tsx';
import styles from './ReplyWorkToggle.module.css';

interface ReplyWorkToggleProps {
  turn: AssistantTurn;
  open: boolean;
  onToggle: () => void;
}

/** The steps of a finished reply, folded into one line. */
export function ReplyWorkToggle({ turn, open, onToggle }: ReplyWorkToggleProps) {
  const { steps, segments, duration } = turn;
  // A thought with an empty text doesn't count. If there are no tool calls either, there is no
  // line at all.
  const hasThought = segments.some((segment) => segment.kind === 'thinking' && segment.text);
  if (steps.length === 0 && !hasThought) return null;
  // Failures of other tools are left out: of three failed calls with one saving tool among them,
  // the line counts 1.
  const unsaved = steps.filter((step) => step.status === 'failed' && isSavingTool(step)).length;
  return (
    <>
      <button type="button" className={styles.toggle} aria-expanded={open} onClick={onToggle}>
        <ChevronRight size={16} aria-hidden="true" />
        <span>{steps.length > 0 ? plural(steps.length, 'tool call') : 'Thought'}</span>{' '}
        {unsaved > 0 && <span className={styles.unsaved}>{unsaved} was not saved</span>}{' '}
        {duration !== undefined && (
          <span className={styles.duration}>{formatReplyDuration(duration)}</span>
        )}
      </button>
      {open && (
        <section className={styles.work} aria-label="Reply work">
          <ReplyProgress segments={segments} skillsLoaded={loadedSkills(turn.messages)} />
        </section>
      )}
    </>
  );
}
