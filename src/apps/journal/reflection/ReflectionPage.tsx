/*
 * Runs a reflection from its first question to the kept page. ReflectionPage finds the session,
 * either one that is still being created or one read from the server, and hands it to Reflection.
 * That component combines the controller, which asks for questions and writes the page, with the
 * reply being typed, and switches between conversation and review. Keeping the page marks the
 * cached session as complete, and this leads on to the entry.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Navigate, useNavigate, useParams } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { useBreadcrumbs } from '#/ui/frame/breadcrumbs.tsx';
import { usePageTitle } from '#/ui/frame/pageTitle.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { MenuItem } from '#/ui/kit/Menu.tsx';
import { MoreMenu } from '#/ui/kit/MoreMenu.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { BackLink } from '#/ui/page/BackLink.tsx';
import { couldNotLoad } from '#/ui/page/couldNotLoad.ts';
import { Failure } from '#/ui/page/Failure.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { journalDayLabel } from '../days.ts';
import shared from '../journal.module.css';
import { entryPath, journalCrumb, journalPath } from '../paths.ts';
import { answerCount, isQuestionOwed, type ReflectionSession } from '../records.ts';
import { TitledButton } from '../TitledButton.tsx';
import { TodayLink } from '../TodayLink.tsx';
import { ConversationTail } from './ConversationTail.tsx';
import {
  begunAs,
  useDiscardReflection,
  useKeepReflection,
  useReflection,
  useSwitchPreset,
} from './client.ts';
import { DiscardReflectionDialog } from './DiscardReflectionDialog.tsx';
import { PresetChooser } from './PresetChooser.tsx';
import { ReflectionConversation } from './ReflectionConversation.tsx';
import { ReflectionPageReview } from './ReflectionPageReview.tsx';
import { ReflectionReplyBox } from './ReflectionReplyBox.tsx';
import styles from './reflection.module.css';
import { useBeginning } from './useBeginning.ts';
import { useReflectionSession } from './useReflectionSession.ts';
import { useReply } from './useReply.ts';

export function ReflectionPage() {
  const { sessionId = '' } = useParams();
  const beginning = useBeginning(sessionId);
  const { data, isError, error } = useReflection(sessionId);
  const isNew = isUnsaved(sessionId);
  // With an unsaved id the query is disabled, so the session comes from useBeginning. Once the
  // address has the server's id, the query supplies it.
  const session = isNew ? beginning.session : data;
  useBreadcrumbs([journalCrumb, { label: 'Reflection' }]);
  usePageTitle('Reflection');
  // The page was loaded anew: the Journal offers to continue it.
  if (isNew && !session) return <Navigate replace to={journalPath} />;
  // The key is the id that the page began with, so it stays the same when the server's id replaces
  // the temporary one. With session.id as the key, Reflection would be mounted again at that
  // moment and lose its state. The session is checked before the error, so a reflection that was
  // already read stays on screen if reading it again fails.
  return (
    <div className={styles.page}>
      <h1 className="visuallyHidden">Reflection</h1>
      {beginning.failure && (
        <Failure action={{ label: 'Try again', run: beginning.again }}>{beginning.failure}</Failure>
      )}
      {session ? (
        <Reflection key={begunAs(session.id)} session={session} isNew={isNew} />
      ) : isError ? (
        <Notice tone="error">
          {couldNotLoad('this reflection', { error })} <TodayLink />
        </Notice>
      ) : (
        <LoadingLine>Loading reflection…</LoadingLine>
      )}
    </div>
  );
}

interface ReflectionProps {
  session: ReflectionSession;
  /** The server is creating it: one can type, but not send yet. */
  isNew: boolean;
}

function Reflection({ session, isNew }: ReflectionProps) {
  const controller = useReflectionSession(session);
  const { state, review } = controller;
  const reply = useReply(session);
  // Combines three kinds of waiting: the controller's work, a reply on its way, and the creation
  // of the session. During each of them the preset can't be changed and the page can't be ended.
  const isRunning = controller.isRunning || reply.isAsking || isNew;
  const [asksToDiscard, setAsksToDiscard] = useState(false);
  // A ref instead of state, because the review reads it while it is being left, when no further
  // render may have passed it a new value.
  const isDiscarded = useRef(false);
  const navigate = useNavigate();
  const discarding = useDiscardReflection(session);
  // The flag has to be set before navigating, since leaving the review would otherwise try to save
  // text to a deleted reflection. The unsent reply is dropped as well. The history entry is
  // replaced, so that Back doesn't lead to something that is gone.
  const leaveDiscarded = () => {
    isDiscarded.current = true;
    reply.discard();
    navigate(journalPath, { replace: true });
  };
  const discard = () => discarding.mutate(undefined, leaveDiscarded);
  const keep = useKeepReflection(session);
  /** Once it is kept, its entry opens. */
  const leaveWaiting = (kept?: unknown) => kept || navigate(journalPath, { replace: true });
  const switchPreset = useSwitchPreset(session.id);
  // Counts the turns that the conversation shows, which come from useReply, and not those of the
  // session. The buttons thus agree with what the user sees.
  const hasReplied = answerCount(reply) > 0;
  const canEnd = hasReplied && !isRunning && !review;
  // The shortcut follows the same condition as the "End the page" button. It also has to check the
  // dialog, because the listener is on the document and would still react behind it.
  useCtrlEnter(() => canEnd && !asksToDiscard && controller.synthesize());

  // This return has to stay below all hooks, as React needs them to run in the same order in each
  // render.
  if (session.status === 'complete' && session.entry_id) {
    // Tells the entry page that the text was just saved, but only if it was kept from here.
    // Opening the address of a finished reflection passes null. A pending save counts too, because
    // the cached session can become complete before the save is reported as successful.
    const handedOver = keep.isSuccess || keep.isPending ? { saved: true } : null;
    return <Navigate replace to={entryPath(session.entry_id)} state={handedOver} />;
  }
  // An error of the controller is shown here only during the review, since ConversationTail shows
  // it otherwise. A failed discard likewise appears in the dialog while that is open, and here if
  // there was no reply and so no dialog. While a preset is being switched, the chooser already
  // shows the new one. The reply box stays mounted behind the review, and it is busy as long as a
  // question is owed, so a second reply can't overtake the answer to the first.
  return (
    <>
      <div className={styles.bar}>
        <BackLink to={journalPath}>Journal</BackLink>
        <div className={styles.about}>
          {!review && (
            <>
              <PresetChooser
                selected={switchPreset.isPending ? switchPreset.variables : session.preset.key}
                disabled={hasReplied || isRunning}
                onChange={switchPreset.mutate}
              />
              <span className={shared.quiet}>{journalDayLabel(session.session_date)}</span>
            </>
          )}
        </div>
        {!review && (
          <TitledButton
            variant="ghost"
            size="sm"
            disabled={!canEnd}
            title={hasReplied ? undefined : 'Reply at least once first'}
            onClick={controller.synthesize}
          >
            End the page
          </TitledButton>
        )}
        <MoreMenu label="Reflection actions">
          <MenuItem
            danger
            disabled={isNew}
            onSelect={() => (hasReplied ? setAsksToDiscard(true) : discard())}
          >
            Discard
          </MenuItem>
        </MoreMenu>
      </div>
      {review && state.error && <Notice tone="error">{state.error}</Notice>}
      {!asksToDiscard && (
        <SaveFailure saving={discarding}>Could not discard this reflection.</SaveFailure>
      )}
      <SaveFailure saving={switchPreset}>Could not switch preset.</SaveFailure>
      {review && (
        <SaveFailure saving={keep}>
          Could not keep your page. Your prose is saved; try Keep again.
        </SaveFailure>
      )}
      {review ? (
        <ReflectionPageReview
          session={session}
          controller={controller}
          isDiscarded={isDiscarded}
          isKeeping={keep.isPending}
          onKeep={(prose) => keep.mutate(prose, leaveWaiting)}
        />
      ) : (
        <ReflectionConversation
          journal={session.journal_id}
          turns={reply.turns}
          tail={<ConversationTail session={session} controller={controller} reply={reply} />}
        />
      )}
      <ReflectionReplyBox
        reply={reply}
        hidden={review}
        canSpeak={!isNew}
        busy={isRunning || isQuestionOwed(session)}
        waiting={reply.isAsking || state.phase === 'askingQuestion'}
      />
      {asksToDiscard && (
        <DiscardReflectionDialog
          saving={discarding}
          onConfirm={discard}
          onClose={() => setAsksToDiscard(false)}
        />
      )}
    </>
  );
}

/**
 * Runs the latest callback on Ctrl+Enter anywhere in the document. useEffectEvent gives the
 * listener the current props and state, so the effect can register it once and needs no
 * dependencies.
 */
function useCtrlEnter(run: () => void): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // While an input method is composing text, Enter confirms the composition and must not end the
    // page.
    if (event.key !== 'Enter' || !event.ctrlKey || event.isComposing) return;
    event.preventDefault();
    run();
  });
  useEffect(() => {
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, []);
}
