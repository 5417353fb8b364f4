/*
 * Opens a menu of the given children from an ellipsis button. The label is the button's only name,
 * as its icon is hidden from assistive technology.
 */
import { Ellipsis } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { Menu } from '#/ui/kit/Menu.tsx';

export function ActionsMenu({ label, children }: { label: string; children: ReactNode }) {
  return (
    <Menu
      trigger={
        <IconButton label={label}>
          <Ellipsis size={18} strokeWidth={1.75} aria-hidden="true" />
        </IconButton>
      }
    >
      {children}
    </Menu>
  );
}
