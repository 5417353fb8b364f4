import { Dialog as Base } from '@base-ui/react/dialog';
import type { ReactNode } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import styles from './DialogPortal.module.css';

export interface DialogPortalProps {
  /** Changes the style of the backdrop. */
  backdropClass?: string | undefined;
  /** The dialog's frame. */
  children: ReactNode;
}

/** Renders a dialog above the whole page, which is dimmed behind it. */
export function DialogPortal({ backdropClass, children }: DialogPortalProps) {
  return (
    <Base.Portal>
      {/* Also behind a dialog on top of another one. */}
      <Base.Backdrop forceRender className={classes(styles.backdrop, backdropClass)} />
      {children}
    </Base.Portal>
  );
}
