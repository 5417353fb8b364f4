import { useRef, useState } from 'react';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { useSaveOnLeaving } from './useSaveOnLeaving.ts';

export interface SliderGesture {
  /** The value to show: the one being dragged, otherwise the saved one; null if unset. */
  value: number | null;
  /** On pointer down. */
  begin: () => void;
  preview: (value: number) => void;
  /** On pointer up. */
  finish: (value: number) => void;
  /** The focus went elsewhere. */
  blur: () => void;
  /** The system took over the pointer, for example to scroll. */
  cancel: () => void;
}

const keyboardPause = 600;

/**
 * Commits a slider's value once per drag, and once for a series of key presses. The slider then shows
 * `value` again, so update that immediately, not when the server responds.
 */
export function useSliderGesture(
  value: number | null,
  onCommit: (value: number) => void,
): SliderGesture {
  const [shown, setShown] = useState<number | null>(null);
  const waiting = useRef<number | null>(null);
  const pressed = useRef(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const commitLatest = useStableCallback(onCommit);

  const drop = () => {
    clearTimeout(timer.current);
    waiting.current = null;
    setShown(null);
  };
  const commit = (chosen: number | null) => {
    drop();
    if (chosen !== null) commitLatest(chosen);
  };
  const commitWaiting = () => commit(waiting.current);
  const blur = () => {
    if (!pressed.current) commitWaiting();
  };
  useSaveOnLeaving(blur);

  return {
    value: shown ?? value,
    begin: () => {
      commitWaiting();
      pressed.current = true;
    },
    preview: (next) => {
      clearTimeout(timer.current);
      waiting.current = next;
      setShown(next);
      if (!pressed.current) timer.current = setTimeout(commitWaiting, keyboardPause);
    },
    finish: (next) => {
      // A press with another mouse button didn't call `begin`.
      if (!pressed.current) return;
      pressed.current = false;
      commit(next);
    },
    blur,
    cancel: () => {
      pressed.current = false;
      drop();
    },
  };
}
