/*
 * Shows a category as its mark and path, looked up by id in the shared index.
 */
import { memo } from 'react';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import {
  categoryPathLabel,
  colorIndexOf,
  colorOfCategory,
  type TimeCategoryIndex,
} from './categories.ts';
import type { TimeCategory } from './records.ts';
import styles from './time.module.css';

/**
 * `memo` compares the props by identity, so a changed category shows up here when a new index is
 * passed, not when the old one is altered in place.
 */
export const TimeCategoryLabel = memo(function TimeCategoryLabel({
  index,
  id,
}: {
  index: TimeCategoryIndex;
  id: string | null;
}) {
  return (
    <span className={styles.label}>
      <CategoryMark category={index.byId.get(id ?? '')} />
      {categoryPathLabel(index, id)}
    </span>
  );
});

/** A category's icon, or a dot in its colour. */
export function CategoryMark({ category }: { category: TimeCategory | undefined }) {
  // The icon takes a colour index, while the dot below needs a CSS colour and also covers an
  // undefined category.
  if (category?.icon) return <AppIcon icon={category.icon} color={colorIndexOf(category)} />;
  return (
    <span
      className={styles.dot}
      style={{ background: colorOfCategory(category) }}
      aria-hidden="true"
    />
  );
}
