import { classes } from '#/ui/kit/classes.ts';
import styles from './AppIcon.module.css';
import { CustomIconImage } from './CustomIconImage.tsx';
import { type IconReference, parseIconReference } from './iconReference.ts';
import { EmojiIcon, NamedIcon } from './NamedIcon.tsx';
import { type ColorValue, paletteColor } from './palette.ts';

export interface AppIconProps {
  /** A record's icon as stored. */
  icon: string | null | undefined;
  /** A record's colour as stored; without one, the icon has the text colour. */
  color?: ColorValue;
  variant?: 'bare' | 'tile';
  size?: IconSize;
  /** Another icon reference, shown if `icon` is missing or invalid. */
  fallback?: string;
  /** The icon's name for screen readers, which otherwise ignore it. */
  label?: string | undefined;
  className?: string | undefined;
}

export type IconSize = 'xs' | 'sm' | 'md' | 'lg';

/** In pixels. */
export const bareIconSizes = { xs: 14, sm: 16, md: 18, lg: 24 } as const;
export const tileIconSizes = {
  xs: { box: 20, radius: 4, glyph: 12 },
  sm: { box: 24, radius: 8, glyph: 14 },
  md: { box: 32, radius: 8, glyph: 18 },
  lg: { box: 42, radius: 12, glyph: 22 },
} as const;

/** Shows the icon of any record: one of the icon set, an emoji or an uploaded image. */
export function AppIcon({
  icon,
  color,
  variant = 'bare',
  size = 'sm',
  fallback = 'icon:file-text',
  label,
  className,
}: AppIconProps) {
  const fallbackReference = parseIconReference(fallback);
  const paint = paletteColor(color);
  const { box, radius, glyph } = tileIconSizes[size];
  const isTile = variant === 'tile';
  return (
    <span
      className={classes(
        styles.icon,
        isTile && styles.tile,
        isTile && paint && styles.tinted,
        className,
      )}
      style={{
        ...(paint && { color: paint }),
        ...(isTile && { width: box, height: box, borderRadius: radius }),
      }}
      {...(label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true })}
    >
      <Glyph
        reference={parseIconReference(icon) ?? fallbackReference ?? fileText}
        size={isTile ? glyph : bareIconSizes[size]}
        fallbackName={fallbackReference?.kind === 'icon' ? fallbackReference.name : fileText.name}
      />
    </span>
  );
}

const fileText = { kind: 'icon', name: 'file-text' } as const;

interface GlyphProps {
  reference: IconReference;
  size: number;
  fallbackName: string;
}

function Glyph({ reference, ...rest }: GlyphProps) {
  if (reference.kind === 'emoji') return <EmojiIcon code={reference.code} {...rest} />;
  if (reference.kind === 'custom') return <CustomIconImage id={reference.id} {...rest} />;
  return <NamedIcon name={reference.name} {...rest} />;
}
