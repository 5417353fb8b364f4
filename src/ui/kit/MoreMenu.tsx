import { Ellipsis } from 'lucide-react';
import { IconButton } from './IconButton.tsx';
import { Menu, type MenuProps } from './Menu.tsx';

interface MoreMenuProps extends Omit<MenuProps, 'trigger'> {
  /** "Actions for Flowers" */
  label: string;
}

/** The further actions of a row or a page, behind three dots. */
export function MoreMenu({ label, ...menu }: MoreMenuProps) {
  const dots = (
    <IconButton label={label}>
      <Ellipsis size={18} aria-hidden="true" />
    </IconButton>
  );
  return <Menu {...menu} trigger={dots} />;
}
