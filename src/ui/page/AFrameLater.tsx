import { type ReactNode, useState } from 'react';
import { useNavigationType } from 'react-router';
import { useFrameByFrame } from './useFrameByFrame.ts';

/** What stands further down a long page: it is drawn after the top has been shown, not with it. */
export function AFrameLater({ frames = 1, children }: { frames?: number; children: ReactNode }) {
  return useFramesToWait(frames) === 0 && children;
}

/**
 * Counts down from `frames`, one a frame. After Back there is no waiting: the page stands whole, so
 * that the browser finds the place where it was left.
 */
export function useFramesToWait(frames: number): number {
  const cameBack = useNavigationType() === 'POP';
  const [count] = useState(cameBack ? 0 : frames);
  return count - useFrameByFrame(count);
}
