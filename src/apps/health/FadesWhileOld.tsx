import type { ReactNode } from 'react';
import { useDebouncedValue } from '#/ui/fields/useDebouncedValue.ts';

/** Keeps showing the previously selected day while the next one loads; if that takes long, it fades. */
export function FadesWhileOld({ isOld, children }: { isOld: boolean; children: ReactNode }) {
  const isLate = useDebouncedValue(isOld, 400) && isOld;
  return (
    <div aria-busy={isLate} style={isLate ? { opacity: 0.4 } : undefined}>
      {children}
    </div>
  );
}
