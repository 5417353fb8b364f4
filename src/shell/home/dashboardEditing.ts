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
 * Whether the page on view is in edit mode, and its gallery open. Edit mode belongs to one entry of
 * the history: going elsewhere ends it, going back finds it again.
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

/** The navigation state with which a page opens in edit mode, its gallery open. */
export const editDashboardState = { editDashboard: true };

export function useEditingFromNavigation(): void {
  const { key } = useLocation();
  const { setEntry, setGallery } = useEditingStore();
  useEffect(() => {
    const { state } = window.history;
    if (!state?.usr?.editDashboard) return;
    setEntry(key);
    setGallery(true);
    // Once only: not again after a reload or on the way back.
    window.history.replaceState({ ...state, usr: null }, '');
  }, [key, setEntry, setGallery]);
}
