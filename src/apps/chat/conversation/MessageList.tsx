/*
 * Shows a conversation as a scrollable log. Messages become turns, turns and events become
 * entries, and `useLogScroll` decides which stretch of entries is rendered. Once that stretch
 * reaches the end, what isn't a stored entry follows in order: the message being sent, the live
 * reply, the stop notice, the waiting line and the complaint. The memoised steps keep their
 * results while messages and events stay the same, since scrolling and the follow-up panel compare
 * them by identity.
 */
import { ArrowDown } from 'lucide-react';
import { type ReactNode, useDeferredValue, useMemo } from 'react';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { ErrorBoundary } from '#/ui/page/ErrorBoundary.tsx';
import { ListEnd } from '#/ui/page/ListEnd.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { asSentence, chatErrorText } from '../chatErrorText.ts';
import { useChatEvents } from '../client.ts';
import { FollowUpPanel } from '../followUps/FollowUpPanel.tsx';
import type { ChatMessage } from '../records.ts';
import { hasSavedFollowUp } from '../reply/tools.ts';
import { buildTurns } from '../reply/turns.ts';
import { UserMessageView } from '../reply/UserMessageView.tsx';
import { ReplyProgress } from '../reply/work/ReplyProgress.tsx';
import { anchorOf, logOf } from './log.ts';
import styles from './MessageList.module.css';
import { MessageView } from './MessageView.tsx';
import { ReadingPlace } from './ReadingPlace.tsx';
import { pendingBubble } from './shownRun.ts';
import type { ChatSessionState } from './useChatSession.ts';
import { useLogScroll } from './useLogScroll.ts';

interface MessageListProps {
  session: ChatSessionState;
  conversationId: string | null;
  defaultModelId: string | undefined;
  waitingLine: ReactNode;
  /**
   * Isn't displayed: it tells the scrolling that the waiting line has grown, as the node itself
   * may be a new object on each render.
   */
  waitingCount: number;
}

/** The log of one conversation, down to the reply that is being written. */
export function MessageList(props: MessageListProps) {
  const { session, conversationId, defaultModelId, waitingLine, waitingCount } = props;
  const { messages, run, pending, loadError } = session;
  // The first turns are rendered in the background, so that the page stays responsive.
  const isLoading = useDeferredValue(session.isLoading) || session.isLoading;
  const events = useChatEvents(conversationId).data;
  const turns = useMemo(() => buildTurns(messages), [messages]);
  // The fallback array is made inside the callback. As a dependency, a new `[]` on each render
  // would rebuild the entries while the events are missing.
  const entries = useMemo(() => logOf(turns, events ?? []), [turns, events]);
  // With saved follow-ups in the first and third of four replies, the third gets the panel.
  // Without one, the panel stands at the end of the log. Entries are compared with this turn by
  // identity, so `logOf` has to pass on the turn objects themselves.
  const followUpTurn = useMemo(
    () => turns.findLast((turn) => turn.role === 'assistant' && turn.messages.some(savedFollowUp)),
    [turns],
  );
  // `isLoading` becomes true at once, but false only in the deferred render, so the bubble appears
  // together with the stored turns and not above a loading line.
  const bubble = run && !isLoading && pendingBubble(run, messages);
  const complaint = pending ? null : complaintOf(session);
  // An empty chat counts as loaded, but one whose first load failed doesn't. `growing` is memoised
  // so that its identity changes only with one of its four parts. `isScheduled` passes no stored
  // messages to `pendingBubble`, so the answer depends on the run alone and stays the same once
  // its message is stored.
  const scroll = useLogScroll({
    entries,
    isLoaded: !isLoading && (messages.length > 0 || !loadError),
    growing: useMemo(
      () => [run, entries, waitingCount, complaint],
      [run, entries, waitingCount, complaint],
    ),
    pending: pending && {
      startedAt: pending.startedAt,
      isOwn: run?.message === pending && run.isOwn,
    },
    live: run?.message.startedAt,
    isScheduled: run !== null && !pendingBubble(run, []),
  });

  // `ReadingPlace` measures the direct children of the `role="log"` element, so a wrapper around
  // the entries would become the thing it holds in place. The keys with `rendered.length` mount a
  // new `ListEnd` whenever the number of rendered entries changes. An entry that throws while
  // rendering is caught by its own boundary, and the others stay.
  return (
    <div className={styles.list}>
      {loadError && (
        <div className={styles.loadError}>
          <ReadFailure
            isFirst={messages.length === 0}
            action={{ label: 'Try again', run: session.reload }}
          >
            Could not load this conversation. {chatErrorText(loadError)}
          </ReadFailure>
        </div>
      )}
      <section
        ref={scroll.view}
        className={styles.view}
        aria-label="Conversation messages"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: scrollable by keyboard.
        tabIndex={0}
        onScroll={scroll.onScroll}
      >
        {scroll.hasEarlier && (
          <ListEnd
            key={`earlier-${scroll.rendered.length}`}
            view={scroll.view}
            within="200%"
            onNear={scroll.renderEarlier}
          />
        )}
        <div
          ref={scroll.log}
          className={styles.log}
          role="log"
          aria-label="Conversation"
          aria-live="polite"
          aria-relevant="additions"
        >
          <ReadingPlace view={scroll.view} hasPlace={scroll.hasPlace}>
            {isLoading && <LoadingLine>Loading messages…</LoadingLine>}
            {!isLoading &&
              scroll.rendered.map((entry) => (
                <ErrorBoundary key={anchorOf(entry)}>
                  <MessageView
                    entry={entry}
                    showsFollowUp={entry === followUpTurn}
                    defaultModelId={defaultModelId}
                  />
                </ErrorBoundary>
              ))}
            {scroll.reachesEnd && (
              <>
                {!followUpTurn && !isLoading && <FollowUpPanel />}
                {bubble && (
                  <article aria-label="Your message">
                    <UserMessageView {...bubble} />
                  </article>
                )}
                {run && (
                  <div key={run.message.startedAt} data-reply-start>
                    <ReplyProgress
                      segments={run.segments}
                      live={{ phase: run.phase, startedAt: run.message.startedAt }}
                    />
                  </div>
                )}
                {session.stopped && (
                  <p className={styles.stopped} role="status">
                    Reply stopped
                  </p>
                )}
                {waitingLine}
                {complaint && (
                  <Notice tone="warning" role="alert">
                    {complaint}
                  </Notice>
                )}
              </>
            )}
          </ReadingPlace>
        </div>
        {!scroll.reachesEnd && (
          <ListEnd
            key={`later-${scroll.rendered.length}`}
            view={scroll.view}
            within="200%"
            onNear={scroll.renderLater}
          />
        )}
      </section>
      {scroll.offersJump && (
        <IconButton className={styles.jump} label="Jump to latest" onClick={scroll.jumpToLatest}>
          <ArrowDown size={18} aria-hidden="true" />
        </IconButton>
      )}
    </div>
  );
}

const savedFollowUp = ({ attachments }: ChatMessage) =>
  hasSavedFollowUp(attachments?.activity ?? []);

/**
 * A `lost` failure counts only while the message is unanswered: once a reply is there, the result
 * is null. Other kinds, such as `unsent`, don't contribute their text here.
 */
function complaintOf({ failure, unanswered }: ChatSessionState): string | null {
  if (failure?.kind === 'unanswered' || (failure?.kind === 'lost' && unanswered)) {
    return `${asSentence(failure.message)} Check the conversation before sending again.`;
  }
  return unanswered ? 'This message has no reply yet.' : null;
}
