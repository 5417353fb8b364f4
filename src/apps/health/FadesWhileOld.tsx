import type { ReactNode } from 'react';
import { useDebouncedValue } from '#/ui/fields/useDebouncedValue.ts';

/**
 * Keeps showing the previously selected day while the next one loads; if that takes long, it fades. Until then, a
 * press would change the wrong day.
 */
export function FadesWhileOld({ isOld, children }: { isOld: boolean; children: ReactNode }) {
  const isLate = useDebouncedValue(isOld, 400) && isOld;
  return (
    <div aria-busy={isLate} inert={isOld} style={{ opacity: isLate ? 0.4 : 1 }}>
      {children}
    </div>
  );
}
