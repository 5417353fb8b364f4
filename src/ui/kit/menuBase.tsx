import type { Menu as BaseMenu } from '@base-ui/react/menu';
import type { ReactNode } from 'react';
import { classes } from './classes.ts';
import { fetchWhenIdle } from './idleFetches.ts';
import styles from './Menu.module.css';
import { Notice } from './Notice.tsx';

/** The library behind menus. It is large and no first screen shows an open menu, so it is prefetched. */
export let Base: typeof BaseMenu;

export async function fetchBase(): Promise<void> {
  Base ??= (await import('@base-ui/react/menu')).Menu;
}
fetchWhenIdle(fetchBase);

/** Shown above the page, and closed like a menu: by Escape or a press elsewhere. */
export function FetchFailure({ onClose }: { onClose: () => void }) {
  return (
    <Notice
      ref={(notice) => notice?.showPopover()}
      popover="auto"
      tone="error"
      className={styles.failure}
      onToggle={(event) => event.newState === 'closed' && onClose()}
    >
      Could not open this menu. Try again.
    </Notice>
  );
}

export interface MenuContent {
  align?: 'start' | 'center' | 'end';
  side?: 'top' | 'bottom' | 'left' | 'right';
  className?: string | undefined;
  /** `MenuItem`s, `MenuLink`s, `MenuChoices`, `MenuTick`s, `MenuGroup`s and `MenuRule`s. */
  children: ReactNode;
}

interface MenuPopupProps
  extends MenuContent,
    Pick<BaseMenu.Popup.Props, 'aria-label' | 'finalFocus'> {
  anchor?: Element;
}

export function MenuPopup({
  anchor,
  align = 'end',
  side = 'bottom',
  className,
  ...popup
}: MenuPopupProps) {
  return (
    <Base.Portal>
      <Base.Positioner
        className={styles.positioner}
        anchor={anchor}
        align={align}
        side={side}
        sideOffset={4}
        collisionPadding={8}
      >
        <Base.Popup {...popup} className={classes(styles.menu, className)} />
      </Base.Positioner>
    </Base.Portal>
  );
}
