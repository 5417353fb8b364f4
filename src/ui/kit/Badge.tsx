/*
 * Renders a styled span: the variant and size pick its classes, the caller's class comes last, and
 * the other span attributes pass through.
 */
import type { ComponentPropsWithRef } from 'react';
import styles from './Badge.module.css';
import { classes } from './classes.ts';

export interface BadgeProps extends ComponentPropsWithRef<'span'> {
  variant?: 'default' | 'success' | 'warning' | 'danger' | 'info' | 'muted';
  size?: 'sm' | 'md';
}

export function Badge({ variant = 'default', size = 'md', className, ...rest }: BadgeProps) {
  return (
    <span {...rest} className={classes(styles.badge, styles[variant], styles[size], className)} />
  );
}
