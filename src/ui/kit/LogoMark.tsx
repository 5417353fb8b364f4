/*
 * Draws the logo from two paths in a square SVG. It is hidden from assistive technology, so a link
 * around it needs its own name.
 */
import type { ComponentPropsWithRef } from 'react';
import { logoBody, logoPiece, logoPieceOpacity } from './logo.ts';

export interface LogoMarkProps extends ComponentPropsWithRef<'svg'> {
  /**
   * The width and the height; the 256-unit drawing scales to it.
   */
  size?: number;
}

/** The product's logo in the current text colour. */
export function LogoMark({ size = 28, ...rest }: LogoMarkProps) {
  return (
    <svg
      {...rest}
      width={size}
      height={size}
      viewBox="0 0 256 256"
      fill="currentColor"
      aria-hidden="true"
    >
      <path fillRule="evenodd" d={logoBody} />
      <path opacity={logoPieceOpacity} d={logoPiece} />
    </svg>
  );
}
