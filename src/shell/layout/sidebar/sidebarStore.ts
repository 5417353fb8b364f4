import { createPlatformStore } from '#/platform/platformStore.ts';

interface SidebarState {
  hidden: boolean;
  /** Whether only the current app is listed. */
  folded: boolean;
  setHidden(hidden: boolean): void;
  toggleHidden(): void;
  toggleFolded(): void;
}

const hiddenKey = 'ostrel-sidebar-hidden';
const foldedKey = 'ostrel-sidebar-folded';

export const useSidebarStore = createPlatformStore<SidebarState>(
  ({ storage: { local } }, change, current) => {
    const setHidden = (hidden: boolean) => {
      local.set(hiddenKey, String(hidden));
      change({ hidden });
    };
    return {
      hidden: local.get(hiddenKey) === 'true',
      folded: local.get(foldedKey) === 'true',
      setHidden,
      toggleHidden: () => setHidden(!current().hidden),
      toggleFolded: () => {
        const folded = !current().folded;
        local.set(foldedKey, String(folded));
        change({ folded });
      },
    };
  },
);
