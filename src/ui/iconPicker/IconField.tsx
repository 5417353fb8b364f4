import { Suspense } from 'react';
import type { ColorIndex, ColorValue } from '#/ui/icons/palette.ts';
import { classes } from '#/ui/kit/classes.ts';
import { ErrorBoundary } from '#/ui/page/ErrorBoundary.tsx';
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';
import styles from './IconField.module.css';
import type { IconContext } from './quickIcons.ts';

export interface IconFieldProps {
  icon: string | null | undefined;
  color?: ColorValue;
  label?: string;
  /** What the icon is for; determines the quick icons. */
  context?: IconContext;
  /** Shown while no icon is selected. */
  fallback?: string;
  showColor?: boolean;
  allowNeutralColor?: boolean;
  allowRemove?: boolean;
  onChange: (choice: { icon: string | null; color: ColorIndex | null }) => void;
}

const IconFieldControls = lazyScreen(
  async () => (await import('./IconFieldControls.tsx')).IconFieldControls,
);

/** The icon and colour of a record, as a form field. It includes its own label. */
export function IconField(props: IconFieldProps) {
  const waiting = classes(styles.waiting, props.showColor !== false && styles.withColor);
  return (
    <ErrorBoundary>
      <Suspense fallback={<div className={waiting} />}>
        <IconFieldControls {...props} />
      </Suspense>
    </ErrorBoundary>
  );
}
