/*
 * Ties one autosave queue to a component: the queue is created once, asks for the current options
 * through a callback, and writes its state into React, which renders the component again.
 */
import { useEffect, useState } from 'react';
import { useStableCallback } from '#/ui/kit/useStableCallback.ts';
import { type AutosaveOptions, type AutosaveState, createAutosaveQueue } from './autosaveQueue.ts';

/** A queue for settings that save themselves; `AutosaveStatus` shows its state. */
export function useAutosaveQueue<Payload extends object, Answer>(
  options: AutosaveOptions<Payload, Answer>,
) {
  const latest = useStableCallback(() => options);
  const [state, setState] = useState<AutosaveState>({ status: 'idle', error: '' });
  const [{ setShown, save, pending, retry }] = useState(() =>
    createAutosaveQueue(latest, setState),
  );

  // Tells the queue whether its component is mounted.
  useEffect(() => {
    setShown(true);
    return () => setShown(false);
  }, [setShown]);

  return { ...state, save, pending, retry };
}
