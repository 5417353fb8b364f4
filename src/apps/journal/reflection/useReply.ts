import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { dismiss, type Save, useSaves } from '#/api/saves.ts';
import { useIsBusy } from '#/api/waiting.ts';
import { useForm } from '#/ui/fields/useForm.ts';
import { useSpokenText } from '#/ui/voice/useSpokenText.ts';
import { hasRecorded, type ReflectionSession, replyTurn } from '../records.ts';
import { begunAs, isReplyTo, type Reply, replyKeptAs, Stopped, useSendReply } from './client.ts';

export type ReplyToSend = ReturnType<typeof useReply>;

/** The text of the next reply, kept until it is sent. */
export const useReplyForm = (reflection: string) =>
  useForm({ text: '' }, { keptAs: replyKeptAs(begunAs(reflection)), staysOpen: true });

/** The user's next reply. */
export function useReply(session: ReflectionSession) {
  const cache = useQueryClient();
  const form = useReplyForm(session.id);
  const sending = useSendReply(session, { form });
  const spoken = useSpokenText(form, replyKeptAs(session.id), sending);
  const failure = useFailureText(sending, 'Could not complete this request.');
  const replies = useSaves(isReplyTo(session.id));
  const isThere = ({ state }: Save) => hasRecorded(session, state.variables as Reply);
  // If the reflection was kept elsewhere before the reply arrived, its entry still shows the reply.
  const isOver = session.status === 'complete';
  const keepText = useEffectEvent(() => sending.error && spoken.type(spoken.text));
  useEffect(() => {
    if (isOver) keepText();
  }, [isOver]);
  // It did arrive, though no answer came.
  const arrived = replies.find((save) => save.state.status === 'error' && isThere(save));
  const forget = useEffectEvent((save: Save) =>
    save === form.save ? form.discard() : dismiss(cache, save),
  );
  useEffect(() => {
    if (arrived) forget(arrived);
  }, [arrived]);
  const underWay = replies.filter(({ state }) => state.status === 'pending');
  // Shown before the server has confirmed them. Without a network, several may wait.
  const ahead = underWay
    .filter((save) => !isThere(save))
    .map(({ state }) => state.variables as Reply);
  const { turns } = session;
  const isStopped = sending.error instanceof Stopped;
  return {
    ...spoken,
    type: (typed: string) => {
      // The corrected reply takes the place of the one that was not sent.
      if (sending.error) form.discard();
      spoken.type(typed);
    },
    failure,
    lacksAudio: spoken.lacksAudio && !isStopped,
    /** Why no question followed, unless the user didn't want to wait for it. */
    error: spoken.lacksAudio || isStopped ? undefined : failure,
    /** Whether the next question is on its way. One can type on, but not answer it yet. */
    isAsking: useIsBusy({ isBusy: underWay.length > 0, lastSave: underWay.at(-1) }),
    turns: [
      ...turns,
      ...ahead.map(({ text }, place) =>
        replyTurn('pending', turns.length + place, { content: text }),
      ),
    ],
    send: (how: { textOnly: boolean }) =>
      sending.mutate({ ...spoken.take(how.textOnly), position: turns.length + ahead.length }),
  };
}
