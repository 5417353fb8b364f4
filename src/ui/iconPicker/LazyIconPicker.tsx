import { Suspense } from 'react';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { ErrorBoundary } from '#/ui/page/ErrorBoundary.tsx';
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';
import styles from './IconPicker.module.css';
import type { IconPickerProps } from './IconPicker.tsx';

const IconPicker = lazyScreen(async () => (await import('./IconPicker.tsx')).IconPicker);

/** The icon picker. It loads on its own, since its catalogue and the names of all icons are large. */
export function LazyIconPicker(props: IconPickerProps) {
  return (
    <ErrorBoundary>
      <Suspense fallback={<LoadingLine className={styles.waiting}>Loading icons…</LoadingLine>}>
        <IconPicker {...props} />
      </Suspense>
    </ErrorBoundary>
  );
}
