import { Dialog as Base } from '@base-ui/react/dialog';
import type { ReactNode } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import styles from './DialogPortal.module.css';

export interface DialogPortalProps {
  /** Changes the dimming itself. */
  backdropClass?: string | undefined;
  /** The dialog's frame. */
  children: ReactNode;
}

/** Draws a dialog over the whole page, which is dimmed behind it. */
export function DialogPortal({ backdropClass, children }: DialogPortalProps) {
  return (
    <Base.Portal>
      {/* Also behind a dialog that stands over another one. */}
      <Base.Backdrop forceRender className={classes(styles.backdrop, backdropClass)} />
      {children}
    </Base.Portal>
  );
}
