/*
 * Shows a message in a box whose tone picks the icon, the class and the way it is announced: an
 * error as an alert, the other tones as a status.
 */
import { CircleAlert, CircleCheck, Info } from 'lucide-react';
import type { ComponentPropsWithRef } from 'react';
import { classes } from './classes.ts';
import styles from './Notice.module.css';

export type NoticeTone = 'error' | 'warning' | 'success' | 'info';

export interface NoticeProps extends ComponentPropsWithRef<'div'> {
  tone: NoticeTone;
}

export const toneIcons = {
  error: CircleAlert,
  warning: CircleAlert,
  success: CircleCheck,
  info: Info,
} as const;

/**
 * `rest` follows the role, so a caller can replace the role, but a given class is only added.
 */
export function Notice({ tone, className, children, ...rest }: NoticeProps) {
  const Icon = toneIcons[tone];
  return (
    <div
      role={tone === 'error' ? 'alert' : 'status'}
      {...rest}
      className={classes(styles.notice, styles[tone], className)}
    >
      <Icon className={styles.icon} size={16} strokeWidth={1.75} aria-hidden="true" />
      <div className={styles.content}>{children}</div>
    </div>
  );
}
