import { useEffect, useRef } from 'react';
import { useLocation } from 'react-router';
import { Popover } from '#/ui/dialogs/Popover.tsx';
import { UpdateDetails, updateTitle } from './UpdateDetails.tsx';
import styles from './UpdateDialog.module.css';
import type { UpdateStore } from './updateStore.ts';
import { useUpdates } from './useUpdates.ts';

/** Explains what an update requires or may lose: below its button on a computer, in a sheet on a phone. */
export function UpdateDialog() {
  const updates = useUpdates();
  useCloseWithPage(updates?.store);
  if (!updates) return null;
  const { store, state } = updates;
  return (
    <Popover
      open
      onOpenChange={(open) => !open && store.close()}
      anchor={store.trigger() ?? topRightCorner}
      align="end"
      title={updateTitle(state)}
      hideTitle
      className={styles.bubble}
      sheetClass={styles.sheet}
    >
      <UpdateDetails store={store} state={state} />
    </Popover>
  );
}

/** Closes the dialog when the user navigates to another page. */
function useCloseWithPage(store: UpdateStore | undefined) {
  const { pathname } = useLocation();
  const openedOn = useRef(pathname);
  useEffect(() => {
    if (pathname !== openedOn.current) store?.close();
  }, [pathname, store]);
}

/** The position of the button in the header. */
const topRightCorner = {
  getBoundingClientRect: () => new DOMRect(window.innerWidth - 64, 56, 0, 0),
};
