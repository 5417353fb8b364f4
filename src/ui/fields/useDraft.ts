import { useState } from 'react';

/** What a form holds until it is sent: `change({ amount })` replaces some of it. */
export function useDraft<Draft extends object>(start: Draft | (() => Draft)) {
  const [draft, setDraft] = useState(start);
  const change = (part: Partial<Draft>) => setDraft((last) => ({ ...last, ...part }));
  return { draft, change };
}
