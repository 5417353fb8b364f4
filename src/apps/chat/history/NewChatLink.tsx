import { SquarePen } from 'lucide-react';
import { Link } from 'react-router';
import iconButton from '#/ui/kit/IconButton.module.css';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';

/** In the header on a phone; on wider screens it is in the sidebar. */
export function NewChatLink() {
  if (useDeviceClass() !== 'mobile') return null;
  return (
    <Link to="/chat" aria-label="New chat" className={iconButton.button}>
      <SquarePen size={20} strokeWidth={1.75} aria-hidden="true" />
    </Link>
  );
}
