/*
 * Holds one open flag for the search dialog, shared by all who use the store, and resets it to
 * closed when the user changes.
 */
import { forgetOnUserChange } from '#/api/tokens.ts';
import { createPlatformStore } from '#/platform/platformStore.ts';

interface SearchDialogState {
  open: boolean;
  setOpen(open: boolean): void;
  toggle(): void;
}

/** Whether the search dialog is open. */
export const useSearchDialog = createPlatformStore<SearchDialogState>(
  (_platform, change, current) => {
    forgetOnUserChange(() => change({ open: false }));
    return {
      open: false,
      setOpen: (open) => change({ open }),
      // Reads the flag when called, so repeated toggles alternate.
      toggle: () => change({ open: !current().open }),
    };
  },
);
