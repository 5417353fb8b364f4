import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { errorText } from '#/api/ApiError.ts';
import { journalKeys } from '../keys.ts';
import { hasPage, type ReflectionSession } from '../records.ts';
import { retryReflectionTurn, storeReflection, synthesizeReflection } from './client.ts';

export type ReflectionController = ReturnType<typeof useReflectionSession>;

interface ReflectionPhase {
  phase: 'awaitingUser' | 'askingQuestion' | 'synthesizing' | 'review';
  error?: string;
}

/**
 * Asks for questions and for the written page, one request at a time, and tracks whether the page or the
 * conversation is shown. Replies are saved by `useReply`.
 */
export function useReflectionSession(session: ReflectionSession) {
  const { id } = session;
  const queryKey = journalKeys.reflection(id);
  const cache = useQueryClient();
  /** Undefined until the user does something. A session with a page starts with the review. */
  const [chosen, setState] = useState<ReflectionPhase>();
  const state = chosen ?? { phase: hasPage(session) ? 'review' : 'awaitingUser' };
  const inFlight = useRef<{ request: AbortController; before: ReflectionPhase }>(undefined);
  useEffect(() => () => inFlight.current?.request.abort(), []);

  const run = async (
    phase: 'askingQuestion' | 'synthesizing',
    ask: (id: string, signal: AbortSignal) => Promise<ReflectionSession>,
  ): Promise<void> => {
    const writes = phase === 'synthesizing';
    const request = new AbortController();
    const hasEarlierPage = writes && hasPage(cache.getQueryData(queryKey) ?? session);
    const before: ReflectionPhase = { phase: hasEarlierPage ? 'review' : 'awaitingUser' };
    inFlight.current?.request.abort();
    inFlight.current = { request, before };
    setState({ phase });
    // A pending query would return an older conversation.
    void cache.cancelQueries({ queryKey });
    try {
      const answer = await ask(id, request.signal);
      request.signal.throwIfAborted();
      storeReflection(cache, answer);
      setState({ phase: writes ? 'review' : 'awaitingUser' });
    } catch (failure) {
      const { aborted } = request.signal;
      if (!aborted)
        setState({ ...before, error: errorText(failure, 'Could not complete this request.') });
      // The page may be written all the same: who comes back is to see it.
      const refetchType = aborted && writes ? 'none' : 'active';
      void cache.invalidateQueries({ queryKey, refetchType });
    }
  };

  return {
    state,
    isRunning: state.phase === 'askingQuestion' || state.phase === 'synthesizing',
    review: state.phase === 'synthesizing' || state.phase === 'review',
    retry: () => run('askingQuestion', retryReflectionTurn),
    synthesize: () => run('synthesizing', synthesizeReflection),
    stop: () => {
      inFlight.current?.request.abort();
      setState(inFlight.current?.before);
    },
    back: () => setState({ phase: 'awaitingUser' }),
  };
}
