/*
 * Wraps the conversation in a section that accepts dropped files and covers it with a hint while
 * files are held over it. Dropped files go to `onFiles` without a check here; the limits in the
 * hint are plain text, so they must be changed together with the constants in attachmentRules.ts.
 */
import { Upload } from 'lucide-react';
import type { ReactNode } from 'react';
import { useFileDrop } from '#/ui/files/useFileDrop.ts';
import { classes } from '#/ui/kit/classes.ts';
import { useNarrowScreen } from '#/ui/kit/useWidth.ts';
import styles from './ChatDropZone.module.css';

interface ChatDropZoneProps {
  onFiles: (files: File[]) => void;
  disabled: boolean;
  className?: string | undefined;
  children: ReactNode;
}

/** Makes the whole conversation a drop target for files. */
export function ChatDropZone({ onFiles, disabled, className, children }: ChatDropZoneProps) {
  const narrow = useNarrowScreen();
  // Dropping is off on narrow screens as well as when disabled.
  const { isOver, handlers } = useFileDrop(onFiles, !disabled && !narrow);
  return (
    <section
      {...handlers}
      className={classes(styles.zone, className)}
      aria-label="Chat conversation"
    >
      {children}
      {isOver && (
        <div className={styles.overlay} role="status">
          <Upload size={32} strokeWidth={1.5} aria-hidden="true" />
          <strong>Drop to attach</strong>
          <span>Up to 10 files, 20 MB each</span>
        </div>
      )}
    </section>
  );
}
