import { useEffect, useEffectEvent } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { useForm } from '#/ui/fields/useForm.ts';
import { useSpokenText } from '#/ui/voice/useSpokenText.ts';
import { hasRecorded, type ReflectionSession, replyTurn } from '../records.ts';
import { replyKeptAs, Stopped, useSendReply } from './client.ts';

export type ReplyToSend = ReturnType<typeof useReply>;

/** The text of the next reply, kept until it is sent. */
export const useReplyForm = (reflection: string) =>
  useForm({ text: '' }, { keptAs: replyKeptAs(reflection), staysOpen: true });

/** The user's next reply. */
export function useReply(session: ReflectionSession) {
  const form = useReplyForm(session.id);
  const sending = useSendReply(session, { form });
  const spoken = useSpokenText(form, replyKeptAs(session.id), sending);
  const failure = useFailureText(sending, 'Could not complete this request.');
  const { isPending, variables: sent } = sending;
  // If the reflection was kept elsewhere before the reply arrived, its entry still shows the reply.
  const isOver = session.status === 'complete';
  const keepText = useEffectEvent(() => sending.error && spoken.type(spoken.text));
  useEffect(() => {
    if (isOver) keepText();
  }, [isOver]);
  // It did arrive, though no answer came.
  const isRecorded = Boolean(sending.error) && hasRecorded(session, sent);
  const forget = useEffectEvent(form.discard);
  useEffect(() => {
    if (isRecorded) forget();
  }, [isRecorded]);
  // Shown before the server has confirmed it.
  const isAhead = isPending && !hasRecorded(session, sent);
  const isStopped = sending.error instanceof Stopped;
  return {
    ...spoken,
    type: (typed: string) => {
      // The corrected reply takes the place of the one that was not sent.
      if (sending.error) form.discard();
      spoken.type(typed);
    },
    failure,
    /** Why no question followed, unless the user didn't want to wait for it. */
    error: spoken.lacksAudio || isStopped ? undefined : failure,
    isPending,
    turns: isAhead
      ? [...session.turns, replyTurn('pending', sent.position, { content: sent.text })]
      : session.turns,
    discard: form.discard,
    send: (how: { textOnly: boolean }) =>
      sending.mutate({ ...spoken.take(how.textOnly), position: session.turns.length }),
  };
}
