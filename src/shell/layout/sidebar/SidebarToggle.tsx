import { PanelLeftClose, PanelLeftOpen } from 'lucide-react';
import buttons from '../header/headerButton.module.css';
import { shortcutKeys, shortcutLabel } from '../shortcuts.ts';
import { useSidebarStore } from './sidebarStore.ts';

/** One switch in two places: it hides the sidebar from within, and shows it from the header. */
export function SidebarToggle({ action }: { action: 'Hide' | 'Show' }) {
  const setHidden = useSidebarStore((sidebar) => sidebar.setHidden);
  const hides = action === 'Hide';
  const Icon = hides ? PanelLeftClose : PanelLeftOpen;

  const flip = () => {
    setHidden(hides);
    // This button goes away: the focus moves on to the one that undoes it.
    requestAnimationFrame(() =>
      document.getElementById(toggleId(hides ? 'Show' : 'Hide'))?.focus(),
    );
  };

  return (
    <button
      type="button"
      id={toggleId(action)}
      className={buttons.iconButton}
      aria-label={`${action} sidebar`}
      aria-controls="sidebar"
      aria-expanded={hides}
      aria-keyshortcuts={shortcutKeys('B')}
      title={`${action} sidebar (${shortcutLabel('B')})`}
      onClick={flip}
    >
      <Icon size={18} strokeWidth={1.75} aria-hidden="true" />
    </button>
  );
}

const toggleId = (action: 'Hide' | 'Show') => `${action.toLowerCase()}-sidebar`;
