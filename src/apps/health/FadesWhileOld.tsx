import type { ReactNode } from 'react';
import { useDebouncedValue } from '#/ui/fields/useDebouncedValue.ts';

/** The day before stays on view while the chosen one is read; if that takes a while, it fades. */
export function FadesWhileOld({ isOld, children }: { isOld: boolean; children: ReactNode }) {
  const isLate = useDebouncedValue(isOld, 400) && isOld;
  return (
    <div aria-busy={isLate} style={isLate ? { opacity: 0.4 } : undefined}>
      {children}
    </div>
  );
}
