import { useEffect } from 'react';
import { useLocation } from 'react-router';
import { createPlatformStore } from '#/platform/platformStore.ts';

interface EditingState {
  /** The key of the history entry whose page is in edit mode. */
  entry: string | null;
  gallery: boolean;
  setEntry(entry: string | null): void;
  setGallery(open: boolean): void;
}

const useEditingStore = createPlatformStore<EditingState>((_platform, change, current) => ({
  entry: null,
  gallery: false,
  setEntry: (entry) => change({ entry, gallery: entry === current().entry && current().gallery }),
  setGallery: (gallery) => change({ gallery }),
}));

/**
 * Whether the current page is in edit mode, and whether its gallery is open. Edit mode belongs to a
 * history entry: navigating away ends it, and going back restores it.
 */
export function useDashboardEditing() {
  const { key } = useLocation();
  const { entry, gallery, setEntry, setGallery } = useEditingStore();
  const editing = entry === key;
  return {
    editing,
    setEditing: (on: boolean) => setEntry(on ? key : null),
    gallery: editing && gallery,
    setGallery,
  };
}

/** The navigation state that opens a page in edit mode with the gallery open. */
export const editDashboardState = { editDashboard: true };

export function useEditingFromNavigation(): void {
  const { key } = useLocation();
  const { setEntry, setGallery } = useEditingStore();
  useEffect(() => {
    const { state } = window.history;
    if (!state?.usr?.editDashboard) return;
    setEntry(key);
    setGallery(true);
    // Only once: not again after a reload or when going back.
    window.history.replaceState({ ...state, usr: null }, '');
  }, [key, setEntry, setGallery]);
}
