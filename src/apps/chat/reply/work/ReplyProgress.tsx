/*
 * Turns the segments of a reply into a list of entries and picks a component for each kind, both
 * for a live reply and for a finished one. In a live reply, the thought that is still growing is
 * taken out of the entries and drawn in a last row of its own, under a running header. The other
 * thoughts are drawn as foldable blocks, which the surrounding scope can fold or unfold together.
 */
import { Brain } from 'lucide-react';
import { memo, useMemo } from 'react';
import { useNow } from '#/ui/dates/useNow.ts';
import { MarkdownView } from '#/ui/markdown/MarkdownView.tsx';
import type { ChatPhase, ChatToolStep, LoadedSkill } from '../../records.ts';
import { ResultBlocks } from '../ResultBlocks.tsx';
import type { ReplySegment } from '../segments.ts';
import { UserMessageView } from '../UserMessageView.tsx';
import { LiveThinking } from './LiveThinking.tsx';
import { groupToolSteps, type ProgressEntry } from './progress.ts';
import styles from './ReplyProgress.module.css';
import { SkillLoadStep } from './SkillLoadStep.tsx';
import { StepHeader } from './StepHeader.tsx';
import { FoldAllScope, ThoughtBlock } from './ThoughtBlock.tsx';
import { ToolGroupPanel } from './ToolGroupPanel.tsx';

interface ReplyProgressProps {
  segments: readonly ReplySegment[];
  /** Set for a reply that is still being written. */
  live?: { phase: ChatPhase; startedAt: string };
  skillsLoaded?: readonly LoadedSkill[];
}

/** The steps behind a reply, in the order in which they were done. */
export function ReplyProgress({ segments, live, skillsLoaded = [] }: ReplyProgressProps) {
  const now = useNow(200, live !== undefined);
  const all = useMemo(() => groupToolSteps(segments), [segments]);
  // The start time may come from a clock that is ahead of this one. A start 500 ms in the future
  // gives 0 here, not -500. Without `live` the result is undefined, and each group then falls back
  // to its own duration.
  const elapsed = live && Math.max(0, now - Date.parse(live.startedAt));
  const callsTool = segments.some((one) => one.kind === 'tool' && one.step.status === 'running');
  const thinks = live && !callsTool && live.phase !== 'responding';
  const last = all.at(-1);
  // Only a thought in the last place can still be growing. As soon as another entry follows it, it
  // stays in `entries` and becomes a ThoughtBlock.
  const thought = thinks && last?.kind === 'thinking' ? last : undefined;
  const entries = thought ? all.slice(0, -1) : all;

  const draw = (entry: ProgressEntry) => {
    switch (entry.kind) {
      case 'thinking':
        // In a finished reply, a thought that is the only entry starts open, as there is nothing
        // else to see. ThoughtBlock reads this only when it mounts.
        return <ThoughtBlock text={entry.text} initiallyOpen={!live && entries.length === 1} />;
      case 'skill': {
        const loaded = skillsLoaded.find(({ name }) => name === entry.name);
        return <SkillLoadStep step={entry.call.step} name={entry.name} loaded={loaded} />;
      }
      case 'group':
        return (
          <>
            <ToolGroupPanel members={entry.members} now={now} elapsed={elapsed} />
            {live && entry.members.map(({ step }) => <CardsOfCall key={step.id} step={step} />)}
          </>
        );
      case 'steered':
        return <UserMessageView content={entry.message.content} files={entry.message.files} />;
      case 'text':
        if (!live) return <MarkdownView source={entry.text} />;
        return (
          <section className={styles.reply} aria-label="Reply so far" data-reply-text>
            <MarkdownView source={entry.text} />
          </section>
        );
    }
  };

  return (
    <FoldAllScope count={entries.filter(({ kind }) => kind === 'thinking').length}>
      <ol className={styles.list} aria-label="Reply progress">
        {entries.map((entry, index) => (
          <li key={keyOf(entry, index)}>{draw(entry)}</li>
        ))}
        {thinks && (
          <li>
            <StepHeader icon={Brain} label="Thinking" running duration={elapsed} />
            {thought && <LiveThinking text={thought.text} />}
          </li>
        )}
      </ol>
    </FoldAllScope>
  );
}

/**
 * A group keeps the id of its first call as its key while more calls join it, so its panel stays
 * mounted and keeps the chosen chip. Entries without an id use their kind and place, such as
 * "text-2", which holds as long as entries are only added at the end.
 */
function keyOf(entry: ProgressEntry, index: number): string {
  if (entry.kind === 'group') return entry.members[0].step.id;
  return entry.kind === 'skill' ? entry.call.step.id : `${entry.kind}-${index}`;
}

/**
 * The memo compares `step` by identity, so the cards are not drawn again each time `now` changes.
 */
const CardsOfCall = memo(({ step }: { step: ChatToolStep }) => <ResultBlocks steps={[step]} />);
