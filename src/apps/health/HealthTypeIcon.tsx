/*
 * Draws the icon of a health type in that type's colour, either on a tinted tile or inline in a
 * text. It is hidden from screen readers, so the text beside it has to carry the meaning.
 */
import styles from './HealthTypeIcon.module.css';
import { type HealthType, healthTypeStyles } from './healthTypes.ts';

export const healthTypeIconSizes = { sm: 14, md: 15, lg: 18, xl: 20 } as const;

export interface HealthTypeIconProps {
  type: HealthType;
  size?: keyof typeof healthTypeIconSizes;
  /** Inline in a text, without the tinted tile. */
  inline?: boolean;
}

export function HealthTypeIcon({ type, size = 'md', inline = false }: HealthTypeIconProps) {
  // A newer server may have more types.
  const { icon: Icon, colour } = healthTypeStyles[type] ?? healthTypeStyles.level;
  return (
    <span
      className={inline ? styles.inline : styles.tile}
      data-size={size}
      style={{ color: colour }}
      aria-hidden="true"
    >
      <Icon size={healthTypeIconSizes[size]} strokeWidth={1.75} />
    </span>
  );
}
