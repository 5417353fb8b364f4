import { useLayoutEffect } from 'react';
import { useLocation } from 'react-router';

/** The history entries that hold an open dialog; several hooks may refer to the same one. */
const dialogEntries = new Set<{ key: string }>();

/**
 * Marks the current history entry as one that Back leaves to close a dialog, which needs no other
 * entry.
 */
export function useDialogEntry(holdsDialog: boolean): void {
  const { key } = useLocation();
  useLayoutEffect(() => {
    if (!holdsDialog) return;
    const entry = { key };
    dialogEntries.add(entry);
    return () => void dialogEntries.delete(entry);
  }, [holdsDialog, key]);
}

export function isDialogEntry(): boolean {
  // The router's key for the entry that the page was loaded with.
  const onView = window.history.state?.key ?? 'default';
  return [...dialogEntries].some(({ key }) => key === onView);
}
