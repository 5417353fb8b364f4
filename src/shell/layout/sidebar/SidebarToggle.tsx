import { PanelLeftClose, PanelLeftOpen } from 'lucide-react';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { shortcutKeys, shortcutLabel } from '../shortcuts.ts';
import { useSidebarStore } from './sidebarStore.ts';

/** Hides the sidebar if it is in the sidebar, or shows it if it is in the header. */
export function SidebarToggle({ action }: { action: 'Hide' | 'Show' }) {
  const setHidden = useSidebarStore((sidebar) => sidebar.setHidden);
  const hides = action === 'Hide';
  const Icon = hides ? PanelLeftClose : PanelLeftOpen;

  const flip = () => {
    setHidden(hides);
    // This button disappears: focus the one that reverses it.
    requestAnimationFrame(() =>
      document.getElementById(toggleId(hides ? 'Show' : 'Hide'))?.focus(),
    );
  };

  return (
    <IconButton
      id={toggleId(action)}
      label={`${action} sidebar`}
      aria-controls="sidebar"
      aria-expanded={hides}
      aria-keyshortcuts={shortcutKeys('B')}
      title={`${action} sidebar (${shortcutLabel('B')})`}
      onClick={flip}
    >
      <Icon size={18} strokeWidth={1.75} aria-hidden="true" />
    </IconButton>
  );
}

const toggleId = (action: 'Hide' | 'Show') => `${action.toLowerCase()}-sidebar`;
