import { type ReactNode, useState } from 'react';
import { useNavigationType } from 'react-router';
import { useFrameByFrame } from './useFrameByFrame.ts';

/** For the lower part of a long page: rendered after the top is on screen, not together with it. */
export function AFrameLater({ frames = 1, children }: { frames?: number; children: ReactNode }) {
  return useFramesToWait(frames) === 0 && children;
}

/**
 * Counts down from `frames`, one per frame. After Back it starts at 0: the page is rendered at once, so
 * that the browser can restore the scroll position.
 */
export function useFramesToWait(frames: number): number {
  const cameBack = useNavigationType() === 'POP';
  const [count] = useState(cameBack ? 0 : frames);
  return count - useFrameByFrame(count);
}
