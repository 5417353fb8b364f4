import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { errorText } from '#/api/ApiError.ts';
import { useIsShown } from '#/api/appData.ts';
import { reportFailedSave } from '#/api/failedSaves.ts';
import { rememberUser } from '#/api/tokens.ts';
import { journalKeys } from '../keys.ts';
import {
  hasPage,
  type ReflectionSession,
  type ReflectionTurn,
  type ReflectionTurnInput,
  replyTurn,
} from '../records.ts';
import {
  addReflectionTurn,
  getReflection,
  retryReflectionTurn,
  storeReflection,
  synthesizeReflection,
} from './client.ts';

export type ReflectionController = ReturnType<typeof useReflectionSession>;

interface ReflectionPhase {
  phase: 'awaitingUser' | 'askingQuestion' | 'synthesizing' | 'review';
  /** When the present request began. */
  startedAt?: number;
  error?: string;
}

/** A reply that is shown before the server has confirmed it. */
export const isPendingTurn = (turn: ReflectionTurn) => turn.id.startsWith('pending-');

/** A reply as it was sent: what it says, and which turn it was to be. */
export interface SentReply {
  content: string;
  position: number;
}

export const hasRecorded = ({ turns }: ReflectionSession, { content, position }: SentReply) =>
  turns.some(
    (turn) =>
      turn.position === position &&
      turn.role === 'me' &&
      turn.content === content &&
      !isPendingTurn(turn),
  );

/** The requests of one reflection, one at a time, and whether its page or its conversation is on view. */
export function useReflectionSession(session: ReflectionSession) {
  const { id } = session;
  const queryKey = journalKeys.reflection(id);
  const cache = useQueryClient();
  const [isSameUser] = useState(rememberUser);
  const isShown = useIsShown();
  /** None until the user has done something: a session that has a page opens on it. */
  const [chosen, setState] = useState<ReflectionPhase>();
  const state = chosen ?? { phase: hasPage(session) ? 'review' : 'awaitingUser' };
  const inFlight = useRef<{ request: AbortController; before: ReflectionPhase }>(undefined);
  useEffect(() => () => inFlight.current?.request.abort(), []);

  const cached = () => cache.getQueryData<ReflectionSession>(queryKey) ?? session;
  const store = (answer: ReflectionSession) => isSameUser() && storeReflection(cache, answer);

  /** Puts what the server has kept in the place of what was shown ahead of it. */
  const readAgain = async (request: AbortController, pending?: ReflectionTurn) => {
    const read = await getReflection(id).catch(() => undefined);
    const shown = cache.getQueryData<ReflectionSession>(queryKey);
    if (read && inFlight.current?.request === request) store(read);
    // Also behind a newer request, which may be stopped and then never brings the truth.
    else if (shown && pending)
      store({ ...shown, turns: shown.turns.filter(({ id }) => id !== pending.id) });
    return read;
  };

  /** Says whether it is known to have been done. */
  const run = async (
    phase: 'askingQuestion' | 'synthesizing',
    ask: (signal: AbortSignal) => Promise<ReflectionSession>,
    reply?: ReflectionTurnInput,
  ): Promise<boolean> => {
    const snapshot = cached();
    const position = snapshot.turns.length;
    const writes = phase === 'synthesizing';
    const request = new AbortController();
    const before: ReflectionPhase = {
      phase: writes && hasPage(snapshot) ? 'review' : 'awaitingUser',
    };
    inFlight.current?.request.abort();
    inFlight.current = { request, before };
    setState({ phase, startedAt: Date.now() });
    // A read under way would bring an older conversation.
    cache.cancelQueries({ queryKey });
    const pending = reply && replyTurn(`pending-${Date.now()}`, position, reply);
    if (pending) store({ ...snapshot, turns: [...snapshot.turns, pending] });
    try {
      const answer = await ask(request.signal);
      request.signal.throwIfAborted();
      store(answer);
      setState({ phase: writes ? 'review' : 'awaitingUser' });
      return true;
    } catch (failure) {
      if (!request.signal.aborted) {
        setState({ ...before, error: errorText(failure, 'Could not complete this request.') });
      } else if (writes) return false;
    }
    const read = await readAgain(request, pending);
    if (!reply) return false;
    if (read && hasRecorded(read, { ...reply, position })) return true;
    if (!isShown.current) {
      reportFailedSave({
        message: 'Your reply was not sent.',
        text: reply.content,
        retry: async () => store(await sendOnce(reply, position)),
        isSameUser,
      });
    }
    return false;
  };

  /** A reply that was tried before may have been recorded, and only its answer lost. */
  const sendOnce = async (reply: ReflectionTurnInput, position: number, signal?: AbortSignal) => {
    const read = await getReflection(id, signal);
    return hasRecorded(read, { ...reply, position }) ? read : addReflectionTurn(id, reply, signal);
  };

  return {
    state,
    isRunning: state.phase === 'askingQuestion' || state.phase === 'synthesizing',
    review: state.phase === 'synthesizing' || state.phase === 'review',
    store,
    /** The page as last saved, which may be newer than the one that was drawn. */
    savedProse: () => cached().prose ?? '',
    /** True when the reply is known to be recorded, even though its request failed or was stopped. */
    send: (reply: ReflectionTurnInput, triedAt: number | null) =>
      run(
        'askingQuestion',
        (signal) =>
          triedAt === null
            ? addReflectionTurn(id, reply, signal)
            : sendOnce(reply, triedAt, signal),
        reply,
      ),
    retry: () => run('askingQuestion', (signal) => retryReflectionTurn(id, signal)),
    synthesize: () => run('synthesizing', (signal) => synthesizeReflection(id, signal)),
    stop: () => {
      inFlight.current?.request.abort();
      setState(inFlight.current?.before);
    },
    back: () => setState({ phase: 'awaitingUser' }),
  };
}
