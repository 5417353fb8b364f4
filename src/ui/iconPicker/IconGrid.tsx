import type { ReactNode } from 'react';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import type { ColorValue } from '#/ui/icons/palette.ts';
import styles from './IconGrid.module.css';
import type { IconSearchResult } from './iconSearch.ts';

/** Shared by all cells of a picker. */
export interface IconChoice {
  current: string | null;
  color: ColorValue;
  onChoose: (icon: string) => void;
  /** Called when the pointer enters an icon, or with null when it leaves. */
  onPreview: (icon: string | null) => void;
}

interface IconGridProps<Icon extends IconSearchResult> extends IconChoice {
  icons: readonly Icon[];
  /** Additional content of an icon's cell. */
  extra?: (icon: Icon) => ReactNode;
  /** More cells at the end. */
  children?: ReactNode;
}

export function IconGrid<Icon extends IconSearchResult>({
  icons,
  extra,
  children,
  ...choice
}: IconGridProps<Icon>) {
  const { current, color, onChoose, onPreview } = choice;
  return (
    <div className={styles.grid}>
      {icons.map((icon) => (
        <div key={icon.ref} className={styles.place}>
          <button
            type="button"
            className={styles.cell}
            aria-label={icon.label}
            title={icon.label}
            aria-pressed={icon.ref === current}
            onClick={() => onChoose(icon.ref)}
            onPointerEnter={() => onPreview(icon.ref)}
            onPointerLeave={() => onPreview(null)}
          >
            <AppIcon icon={icon.ref} size="md" color={color} />
          </button>
          {extra?.(icon)}
        </div>
      ))}
      {children}
    </div>
  );
}
