/*
 * Looks up an uploaded icon by id and draws it in one of three ways. An id that is not in the
 * list, also while the list is loading, gives the fallback icon. A tintable image becomes a styled
 * span, and others an ordinary image, which keeps its space when hidden after an error.
 */
import type { CSSProperties } from 'react';
import { getCustomIconUrl } from '#/api/iam.ts';
import styles from './CustomIconImage.module.css';
import { NamedIcon, type NamedIconProps } from './NamedIcon.tsx';
import { useCustomIcons } from './useCustomIcons.ts';

export interface CustomIconImageProps extends Omit<NamedIconProps, 'name'> {
  id: string;
}

/** An image uploaded by the user, or the fallback once it is deleted. */
export function CustomIconImage({ id, size, fallbackName = 'file-text' }: CustomIconImageProps) {
  const icon = useCustomIcons().byId.get(id);
  if (!icon) return <NamedIcon name={fallbackName} size={size} />;
  const address = getCustomIconUrl(icon.storage_key);
  if (icon.tintable) {
    // The cast is needed because `CSSProperties` does not know custom properties such as
    // `--picture`.
    const look = { width: size, height: size, '--picture': `url("${address}")` } as CSSProperties;
    return <span className={styles.tinted} style={look} aria-hidden="true" />;
  }
  return (
    <img
      className={styles.picture}
      src={address}
      width={size}
      height={size}
      loading="lazy"
      alt=""
      aria-hidden="true"
      onError={({ currentTarget }) => {
        // Hides the browser's symbol for a broken image.
        currentTarget.style.visibility = 'hidden';
      }}
    />
  );
}
