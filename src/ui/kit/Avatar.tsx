/*
 * Shows a person's picture, or their initials if there is none or it fails to load.
 */
import { type ComponentPropsWithRef, useState } from 'react';
import styles from './Avatar.module.css';
import { classes } from './classes.ts';

export interface AvatarProps extends ComponentPropsWithRef<'span'> {
  name: string;
  src?: string | null | undefined;
  size?: 'sm' | 'md' | 'lg' | 'xl' | '2xl';
}

const sizeClass = {
  sm: styles.sm,
  md: styles.md,
  lg: styles.lg,
  xl: styles.xl,
  '2xl': styles.xxl,
} as const;

export function Avatar({ name, src, size = 'md', className, ...rest }: AvatarProps) {
  // Remembers the address that failed, not just the failure, so a different `src` is tried again.
  const [failedSrc, setFailedSrc] = useState<string | null>(null);
  return (
    <span
      {...rest}
      className={classes(styles.avatar, sizeClass[size], className)}
      aria-hidden="true"
    >
      {src && src !== failedSrc ? (
        <img src={src} alt="" onError={() => setFailedSrc(src)} />
      ) : (
        initialsOf(name)
      )}
    </span>
  );
}

export function initialsOf(name: string): string {
  // `Array.from` splits by code points, so a surrogate pair stays whole. "ada maria lopez" gives
  // a, m, l and then "AM"; a blank name gives an empty string.
  const firstLetters = name
    .trim()
    .split(/\s+/)
    .flatMap((word) => Array.from(word).slice(0, 1));
  return firstLetters.slice(0, 2).join('').toUpperCase();
}
