import { Dialog } from '@base-ui/react/dialog';
import { Popover } from '@base-ui/react/popover';
import { type ReactNode, type TouchEvent, useEffect, useId, useRef } from 'react';
import { useLocation } from 'react-router';
import { DialogPortal } from '#/ui/dialogs/DialogPortal.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { UpdateDetails } from './UpdateDetails.tsx';
import styles from './UpdateDialog.module.css';
import type { UpdateStore } from './updateStore.ts';
import { useUpdates } from './useUpdates.ts';

/** What an update needs or costs: below its button on a computer, a bottom sheet on a phone. */
export function UpdateDialog() {
  const phone = useDeviceClass() === 'mobile';
  const titleId = useId();
  const updates = useUpdates();
  useCloseWithPage(updates?.store);
  if (!updates) return null;
  const Frame = phone ? Sheet : Bubble;
  return (
    <Frame store={updates.store} titleId={titleId}>
      <UpdateDetails {...updates} titleId={titleId} />
    </Frame>
  );
}

/** A phone's Back leads to another page, and the dialog does not come along. */
function useCloseWithPage(store: UpdateStore | undefined) {
  const { pathname } = useLocation();
  const openedOn = useRef(pathname);
  useEffect(() => {
    if (pathname !== openedOn.current) store?.close();
  }, [pathname, store]);
}

interface FrameProps {
  store: UpdateStore;
  titleId: string;
  children: ReactNode;
}

function Bubble({ store, titleId, children }: FrameProps) {
  const button = store.trigger();
  return (
    <Popover.Root
      open
      onOpenChange={(open, { reason, event }) => {
        // A press on the button that opened it is that button's own business.
        const onButton = reason === 'outside-press' && button?.contains(event.target as Node);
        if (!open && !onButton) store.close();
      }}
    >
      <Popover.Portal>
        <Popover.Positioner
          className={styles.positioner}
          anchor={button ?? topRightCorner}
          align="end"
          sideOffset={8}
        >
          <Popover.Popup
            className={styles.bubble}
            aria-labelledby={titleId}
            finalFocus={() => button}
            onBlur={({ currentTarget, relatedTarget }) => {
              // It stands at the page's end: Tab would go on at the top, with the bubble left open.
              if (relatedTarget && !currentTarget.contains(relatedTarget)) store.close();
            }}
          >
            {children}
          </Popover.Popup>
        </Popover.Positioner>
      </Popover.Portal>
    </Popover.Root>
  );
}

/** Where the header's button would be. */
const topRightCorner = {
  getBoundingClientRect: () => new DOMRect(window.innerWidth - 64, 56, 0, 0),
};

function Sheet({ store, titleId, children }: FrameProps) {
  const touchStart = useRef(0);
  const closeWhenPulledDown = (event: TouchEvent) => {
    const touchEnd = event.changedTouches[0]?.clientY ?? 0;
    if (touchEnd - touchStart.current > 80) store.close();
  };
  return (
    <Dialog.Root open onOpenChange={(open) => !open && store.close()}>
      <DialogPortal>
        <Dialog.Popup
          className={styles.sheet}
          aria-labelledby={titleId}
          finalFocus={() => store.trigger()}
          onTouchStart={(event) => {
            touchStart.current = event.touches[0]?.clientY ?? 0;
          }}
          onTouchEnd={closeWhenPulledDown}
        >
          {children}
        </Dialog.Popup>
      </DialogPortal>
    </Dialog.Root>
  );
}
