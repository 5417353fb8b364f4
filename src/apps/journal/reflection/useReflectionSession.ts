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
  /** When the current request started. */
  startedAt?: number;
  error?: string;
}

/** Whether a reply is shown before the server has confirmed it. */
export const isPendingTurn = (turn: ReflectionTurn) => turn.id.startsWith('pending-');

/** A reply as it was sent: its text, and its intended position. */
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

/** Runs the requests of a reflection one at a time, and tracks whether its page or conversation is shown. */
export function useReflectionSession(session: ReflectionSession) {
  const { id } = session;
  const queryKey = journalKeys.reflection(id);
  const cache = useQueryClient();
  const [isSameUser] = useState(rememberUser);
  const isShown = useIsShown();
  /** Undefined until the user does something. A session with a page starts with the review. */
  const [chosen, setState] = useState<ReflectionPhase>();
  const state = chosen ?? { phase: hasPage(session) ? 'review' : 'awaitingUser' };
  const inFlight = useRef<{ request: AbortController; before: ReflectionPhase }>(undefined);
  useEffect(() => () => inFlight.current?.request.abort(), []);

  const cached = () => cache.getQueryData<ReflectionSession>(queryKey) ?? session;
  const store = (answer: ReflectionSession) => isSameUser() && storeReflection(cache, answer);

  /** Replaces what was shown optimistically with the state on the server. */
  const readAgain = async (request: AbortController, pending?: ReflectionTurn) => {
    const read = await getReflection(id).catch(() => undefined);
    const shown = cache.getQueryData<ReflectionSession>(queryKey);
    if (read && inFlight.current?.request === request) store(read);
    // Even if there is a newer request: that could be stopped, and would then never bring the real state.
    else if (shown && pending)
      store({ ...shown, turns: shown.turns.filter(({ id }) => id !== pending.id) });
    return read;
  };

  /** Resolves to whether the request is known to have succeeded. */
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
    // A pending query would return an older conversation.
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

  /** An earlier attempt may have been recorded with only its response lost. */
  const sendOnce = async (reply: ReflectionTurnInput, position: number, signal?: AbortSignal) => {
    const read = await getReflection(id, signal);
    return hasRecorded(read, { ...reply, position }) ? read : addReflectionTurn(id, reply, signal);
  };

  return {
    state,
    isRunning: state.phase === 'askingQuestion' || state.phase === 'synthesizing',
    review: state.phase === 'synthesizing' || state.phase === 'review',
    store,
    /** The page as last saved, which may be newer than the rendered one. */
    savedProse: () => cached().prose ?? '',
    /** Resolves to true if the reply is known to be recorded, even if its request failed or was stopped. */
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
