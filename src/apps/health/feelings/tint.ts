import type { CSSProperties } from 'react';
import { feelingColour } from '../feelingColour.ts';

/** The style that gives an element, and all in it, a definition's colour as `--tint`. */
export const tint = (colour: number | null) =>
  ({ '--tint': feelingColour(colour) }) as CSSProperties;
