/*
 * Stacks the notices about a chat above its message form and decides which text the form works on.
 * Everything comes from `useComposer`: the session tells which failure to show and whether a reply
 * is pending, the line tells whether a queued message is being edited. Fields that aren't used
 * here pass on to `ComposerForm`. A read-only chat gets a single notice instead of the form.
 */
import { Lock } from 'lucide-react';
import type { ReactNode } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import withAction from '#/ui/page/Failure.module.css';
import { Failure } from '#/ui/page/Failure.tsx';
import { asSentence, chatErrorText } from '../chatErrorText.ts';
import { useChatPatch } from '../history/client.ts';
import { type ChatSession, isOpenChat } from '../records.ts';
import styles from './ComposerArea.module.css';
import { ComposerForm } from './ComposerForm.tsx';
import { useChatDraft } from './chatDrafts.ts';
import type { useComposer } from './useComposer.ts';

/**
 * Derived from the hook's result, so a field added to `area` there reaches `ComposerForm` through
 * `form` unless it is taken out below.
 */
type ComposerAreaProps = ReturnType<typeof useComposer>['area'] & {
  /** Further notices, such as the one of a paused follow-up. */
  children?: ReactNode;
};

/** A chat's message box, below everything that the user should know before sending. */
export function ComposerArea({
  conversationId,
  chat,
  session,
  line,
  skill,
  onType,
  children,
  ...form
}: ComposerAreaProps) {
  // Called before the early return, because hooks must run in the same order on each render, also
  // when a chat turns out to be read-only.
  const draft = useChatDraft(conversationId);
  if (chat?.read_only) {
    return (
      <p className={styles.readOnly} role="status">
        <Lock size={16} strokeWidth={1.75} aria-hidden="true" />
        This chat is from before the workspace and can only be read. Start a new chat to continue.
      </p>
    );
  }

  const { failure } = session;
  // During an edit the form reads and writes the queued message's text, so the draft stays as it
  // was and is back in the box afterwards. The picked skill is likewise only hidden.
  const { editing } = line;
  // A failed stop is reported only while this is true: once the reply has ended, the notice would
  // be pointless.
  const pending = session.pending !== null;
  return (
    <div className={styles.area} data-at-bottom>
      {chat && <PutAwayNotice key={chat.id} chat={chat} />}
      {form.unavailable && <Notice tone="info">No sandbox is configured for this account.</Notice>}
      {failure?.kind === 'backup' && (
        <Notice tone="warning" role="alert">
          {failure.message}
        </Notice>
      )}
      {failure?.kind === 'unsent' && (
        <Failure action={{ label: 'Dismiss', run: session.dismissFailure }}>
          Your message wasn’t sent. {asSentence(failure.message)} It’s back in the box below.
        </Failure>
      )}
      {failure?.kind === 'unstopped' && pending && (
        <Failure>The reply could not be stopped. {asSentence(failure.message)}</Failure>
      )}
      {line.notice && <Failure>{line.notice}</Failure>}
      {children}
      {form.model.error && <Failure>{form.model.error}</Failure>}
      <ComposerForm
        key={session.key}
        {...form}
        value={editing ? editing.value : draft}
        onChange={editing ? line.setEditValue : onType}
        skill={editing ? null : skill}
        editedHasMore={editing?.hasFiles || editing?.hasSkill}
        onCancelEdit={editing ? line.cancel : undefined}
        modelBusy={session.isBusy}
        busy={pending}
        onStop={pending ? session.stop : undefined}
      />
    </div>
  );
}

/** Stays mounted while the chat is open: reopening shows at once and may fail later. */
function PutAwayNotice({ chat }: { chat: ChatSession }) {
  // This state must outlive the notice. When the chat counts as open the component renders
  // nothing, but if the change then fails and the chat is put away again, the error is still here
  // to be shown.
  const reopen = useChatPatch();
  useFailureText(reopen, 'Could not update this chat.');
  if (isOpenChat(chat)) return null;
  return (
    <>
      <Notice tone="info">
        <div className={withAction.failure}>
          <span>This chat is {chat.status}. Sending a message reopens it.</span>
          <Button
            variant="ghost"
            size="sm"
            onClick={() => reopen.mutate({ id: chat.id, status: 'done' })}
          >
            Reopen
          </Button>
        </div>
      </Notice>
      {reopen.error && <Failure>{chatErrorText(reopen.error)}</Failure>}
    </>
  );
}
