import type { CSSProperties } from 'react';
import { feelingColour } from '../feelingColour.ts';

/** Sets a definition's colour as `--tint` for an element and everything in it. */
export const tint = (colour: number | null) =>
  ({ '--tint': feelingColour(colour) }) as CSSProperties;
