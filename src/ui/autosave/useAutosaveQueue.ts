import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { type AutosaveOptions, type AutosaveState, createAutosaveQueue } from './autosaveQueue.ts';

/** The queue of settings that save themselves; `AutosaveStatus` shows how it stands. */
export function useAutosaveQueue<Payload extends object, Answer>(
  options: AutosaveOptions<Payload, Answer>,
) {
  const latest = useRef(options);
  const [state, setState] = useState<AutosaveState>({ status: 'idle', error: '' });
  const [{ setShown, save, pending, retry }] = useState(() =>
    createAutosaveQueue(() => latest.current, setState),
  );

  useLayoutEffect(() => {
    latest.current = options;
  });
  useEffect(() => {
    setShown(true);
    return () => setShown(false);
  }, [setShown]);

  return { ...state, save, pending, retry };
}
