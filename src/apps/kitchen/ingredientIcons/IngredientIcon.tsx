/*
 * Draws an ingredient's icon as decoration: the span is hidden from assistive technology, so the
 * ingredient's name has to appear as text beside it. The key of the chosen icon ends up in a data
 * attribute.
 */
import { classes } from '#/ui/kit/classes.ts';
import { findIngredientIcon } from './findIngredientIcon.ts';
import styles from './IngredientIcon.module.css';

export interface IngredientIconProps {
  name: string;
  category?: string | undefined;
  compact?: boolean;
}

export function IngredientIcon({ name, category, compact }: IngredientIconProps) {
  const { key, icon: Icon } = findIngredientIcon(name, category);
  return (
    <span
      className={classes(styles.icon, compact && styles.compact)}
      aria-hidden="true"
      data-ingredient-icon={key}
    >
      <Icon size={compact ? 16 : 20} strokeWidth={1.75} />
    </span>
  );
}
