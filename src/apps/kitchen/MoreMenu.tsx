import { Ellipsis } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { Menu } from '#/ui/kit/Menu.tsx';

/** The further actions of a row or a page, behind three dots. */
export function MoreMenu({ label, children }: { label: string; children: ReactNode }) {
  return (
    <Menu
      modal={false}
      trigger={
        <IconButton label={label}>
          <Ellipsis size={18} aria-hidden="true" />
        </IconButton>
      }
    >
      {children}
    </Menu>
  );
}
