/*
 * Renders one log entry in the form that fits it: a line for an event, a full article for an
 * assistant turn, a line with a status for a scheduled run, and a bubble for any other user
 * message. An assistant turn is first built from its run, and its changes are then reduced by
 * those that cards already show. The memo comparison looks at the messages inside a turn, because
 * turns are built anew whenever the message list changes.
 */
import { CalendarClock } from 'lucide-react';
import { memo, useMemo, useState } from 'react';
import { ProviderGlyph } from '#/ui/aiModels/ProviderGlyph.tsx';
import { useApps } from '#/ui/app/knownApps.ts';
import { deviceDateText } from '#/ui/dates/dates.ts';
import { MarkdownView } from '#/ui/markdown/MarkdownView.tsx';
import { CopyButton } from '#/ui/page/CopyButton.tsx';
import { FollowUpPanel } from '../followUps/FollowUpPanel.tsx';
import { FollowUpRunStatus } from '../followUps/FollowUpRunStatus.tsx';
import { formatDateTimeInZone } from '../followUps/records.ts';
import type { ChatEvent, FollowUpRun } from '../records.ts';
import {
  mergeShoppingBlocks,
  replyCopyText,
  withoutShelvedCompanies,
  withoutShownThings,
} from '../reply/blocks.ts';
import { ChangesList } from '../reply/ChangesList.tsx';
import { mergeChanges } from '../reply/changes.ts';
import { ResultBlocks } from '../reply/ResultBlocks.tsx';
import { SkillsLoadedRow } from '../reply/SkillsLoadedRow.tsx';
import { type AssistantRun, buildAssistantTurn, loadedSkills } from '../reply/turns.ts';
import { UserMessageView } from '../reply/UserMessageView.tsx';
import { ReplyWorkToggle } from '../reply/work/ReplyWorkToggle.tsx';
import { anchorOf, eventText, type LogEntry } from './log.ts';
import styles from './MessageView.module.css';

interface MessageViewProps {
  entry: LogEntry;
  showsFollowUp: boolean;
  defaultModelId: string | undefined;
}

/** One entry of a conversation. Polls, timers and later messages don't re-render it. */
export const MessageView = memo(
  function MessageView({ entry, ...rest }: MessageViewProps) {
    // Events are the entries without a `role`, so this check has to come before `role` is read.
    if (!('role' in entry)) return <ChatEventLine event={entry} />;
    if (entry.role === 'assistant') return <AssistantTurnView run={entry} {...rest} />;
    const { files, scheduled_run } = entry.attachments ?? {};
    // The run line replaces the bubble, so the text of the message isn't displayed.
    if (scheduled_run) return <ScheduledRunLine id={anchorOf(entry)} run={scheduled_run} />;
    return (
      <article id={anchorOf(entry)} aria-label="Your message" title={fullTime(entry.created_at)}>
        <UserMessageView content={entry.content} files={files} skill={entry.skill} />
      </article>
    );
  },
  (before, after) =>
    before.showsFollowUp === after.showsFollowUp &&
    before.defaultModelId === after.defaultModelId &&
    isSameEntry(before.entry, after.entry),
);

/**
 * Turns are equal if they hold the same message objects in the same order; other entries must be
 * identical themselves. A turn rebuilt around the same `a` and `b` isn't rendered again, but a
 * copy of `b` renders it. Whatever else a turn holds must therefore follow from its messages, or
 * the screen would keep an old value.
 */
function isSameEntry(one: LogEntry, other: LogEntry): boolean {
  if (!('messages' in one && 'messages' in other)) return one === other;
  const { length } = one.messages;
  // The length is compared first, since `every` alone would find `[a, b]` equal to `[a, b, c]` and
  // a message added to the turn would not appear.
  return (
    length === other.messages.length && one.messages.every((m, at) => m === other.messages[at])
  );
}

type AssistantTurnViewProps = Omit<MessageViewProps, 'entry'> & { run: AssistantRun };

function AssistantTurnView({ run, showsFollowUp, defaultModelId }: AssistantTurnViewProps) {
  const turn = useMemo(() => buildAssistantTurn(run), [run]);
  const [showsWork, setShowsWork] = useState(false);
  const { items, steps, content, messages, created_at } = turn;
  const { ShoppingThingBlock, CompanyTrackingCard } = useApps().reply;
  // A change can only be left out if its card is shown.
  const changes = useMemo(() => {
    // Without the block component there are no things to leave out, so their changes stay in the
    // list.
    const things = ShoppingThingBlock ? mergeShoppingBlocks(steps) : [];
    const rest = withoutShownThings(mergeChanges(items, steps), things);
    return CompanyTrackingCard ? withoutShelvedCompanies(rest, steps) : rest;
  }, [items, steps, ShoppingThingBlock, CompanyTrackingCard]);
  // The last message names the model for the whole turn. The footer shows it only if a default is
  // known and differs: with default `a`, a reply by `a` has no label and one by `b` does. An empty
  // turn has none.
  const { model_id, model_label, model_provider } = messages.at(-1) ?? {};

  // `ReadingPlace` finds the text by `data-reply-text` and holds it in place when this article
  // replaces the live reply, so the attribute belongs on the element that starts where the text
  // does.
  return (
    <article
      id={anchorOf(turn)}
      className={styles.reply}
      aria-label="Ostrel's reply"
      data-reply-start
    >
      <ReplyWorkToggle turn={turn} open={showsWork} onToggle={() => setShowsWork(!showsWork)} />
      {!showsWork && (
        <>
          <SkillsLoadedRow skills={loadedSkills(messages)} />
          <ChangesList changes={changes} />
        </>
      )}
      {content && (
        <div className={styles.text} data-reply-text>
          <span className="visuallyHidden">Ostrel said: </span>
          <MarkdownView source={content} />
        </div>
      )}
      <ResultBlocks steps={steps} finishedAt={created_at} />
      {showsFollowUp && <FollowUpPanel />}
      <footer className={styles.footer}>
        {defaultModelId && model_id !== defaultModelId && model_label && (
          <span className={styles.model}>
            <ProviderGlyph provider={model_provider ?? 'deepseek'} size={14} />
            {model_label}
          </span>
        )}
        <time dateTime={created_at} title={fullTime(created_at)}>
          {deviceDateText(created_at, { day: 'numeric', month: 'short' })} ·{' '}
          {deviceDateText(created_at, { hour: '2-digit', minute: '2-digit' })}
        </time>
        <CopyButton text={replyCopyText(turn)} label="Copy reply" />
      </footer>
    </article>
  );
}

const fullTime = (instant: string) =>
  deviceDateText(instant, { dateStyle: 'full', timeStyle: 'medium' });

function ChatEventLine({ event }: { event: ChatEvent }) {
  return (
    <p className={styles.line}>
      {event.kind === 'model' && <ProviderGlyph provider="deepseek" size={14} />}
      <span>{eventText(event)}</span>
    </p>
  );
}

/**
 * The id comes from the log entry and not from the run, so that it matches the entry's anchor.
 */
function ScheduledRunLine({ id, run }: { id: string; run: FollowUpRun }) {
  return (
    <div id={id} className={styles.run}>
      <p className={styles.line}>
        <CalendarClock size={14} aria-hidden="true" />
        <span>Scheduled run · {formatDateTimeInZone(run.scheduled_at)}</span>
      </p>
      <FollowUpRunStatus run={run} />
    </div>
  );
}
