/*
 * Shows a thing's photo, or an icon where there is none.
 */
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Picture } from '#/ui/kit/Picture.tsx';
import styles from './ThingPicture.module.css';

interface ThingPictureProps {
  src?: string | null | undefined;
  name: string;
  icon?: string | null;
  size?: 'row' | 'large' | 'wide';
}

/**
 * Used twice: in place of a null or empty icon, and as what AppIcon itself falls back to.
 */
const bag = 'icon:shopping-bag';

export function ThingPicture({ src, name, icon, size = 'row' }: ThingPictureProps) {
  return (
    <Picture
      src={src}
      alt={name}
      className={classes(styles.picture, styles[size])}
      fallback={<AppIcon icon={icon || bag} fallback={bag} size="lg" />}
    />
  );
}
