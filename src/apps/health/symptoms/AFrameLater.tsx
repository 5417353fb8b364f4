import type { ReactNode } from 'react';
import { useFrameByFrame } from '#/ui/page/useFrameByFrame.ts';

/** What stands further down a long page: it is drawn after the top has been shown, not with it. */
export function AFrameLater({ frames = 1, children }: { frames?: number; children: ReactNode }) {
  return useFrameByFrame(frames) === frames && children;
}
