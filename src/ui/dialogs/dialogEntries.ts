import { useLayoutEffect } from 'react';
import { useLocation } from 'react-router';

/** The history's entries that hold an open dialog; several hooks may speak of the same one. */
const dialogEntries = new Set<{ key: string }>();

/** Says that Back closes a dialog already, by leaving the entry on view, so it needs no other. */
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
  // The router's name for the entry that the page was loaded with.
  const onView = window.history.state?.key ?? 'default';
  return [...dialogEntries].some(({ key }) => key === onView);
}
