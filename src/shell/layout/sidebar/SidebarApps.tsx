import { ChevronRight, ChevronsDownUp, ChevronsUpDown, LayoutGrid } from 'lucide-react';
import { useState } from 'react';
import { useLocation } from 'react-router';
import { isUnderPath } from '#/ui/app/app.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { useRegistry } from '../../registry.ts';
import rows from './rows.module.css';
import { SidebarAppRow } from './SidebarAppRow.tsx';
import styles from './SidebarApps.module.css';
import { useSidebarStore } from './sidebarStore.ts';

/** All apps, or only the current one. In Chat, the list is initially collapsed to a single line. */
export function SidebarApps() {
  const { pathname } = useLocation();
  const { appRegistry, appForPath } = useRegistry();
  const [expandedIds, setExpandedIds] = useState<readonly string[]>([]);
  const { folded, toggleFolded } = useFold(isChatPath(pathname));
  const toggle = () => {
    toggleFolded();
    // The pressed button may disappear: focus the one that reverses it.
    requestAnimationFrame(() => document.getElementById(foldButtonId)?.focus());
  };
  const currentApp = appForPath(pathname);
  if (appRegistry.length === 0) return null;

  if (folded && isChatPath(pathname)) {
    return (
      <button
        type="button"
        id={foldButtonId}
        className={rows.row}
        aria-label="Show all apps"
        onClick={toggle}
      >
        <LayoutGrid size={16} strokeWidth={1.75} aria-hidden="true" />
        <span>Apps</span>
        <span className={rows.number}>{appRegistry.length}</span>
        <ChevronRight size={14} aria-hidden="true" />
      </button>
    );
  }

  const foldLabel = folded ? 'Show all apps' : 'Show only the current app';
  const FoldIcon = folded ? ChevronsUpDown : ChevronsDownUp;
  const toggleExpanded = (id: string) =>
    setExpandedIds((ids) =>
      ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id],
    );
  return (
    <>
      <div className={styles.heading}>
        <span id="sidebar-apps-heading">Apps</span>
        <IconButton
          id={foldButtonId}
          className={rows.smallButton}
          label={foldLabel}
          aria-expanded={!folded}
          aria-controls="sidebar-apps"
          title={foldLabel}
          onClick={toggle}
        >
          <FoldIcon size={14} aria-hidden="true" />
        </IconButton>
      </div>
      <ul id="sidebar-apps" aria-labelledby="sidebar-apps-heading" className={styles.list}>
        {(folded ? appRegistry.filter((app) => app === currentApp) : appRegistry).map((app) => (
          <SidebarAppRow
            key={app.id}
            app={app}
            current={app === currentApp}
            expanded={expandedIds.includes(app.id)}
            onToggle={() => toggleExpanded(app.id)}
          />
        ))}
        {folded && (
          <li>
            <button type="button" className={rows.row} onClick={toggle}>
              <LayoutGrid size={16} strokeWidth={1.75} aria-hidden="true" />
              <span>All apps</span>
              <span className={rows.number}>{appRegistry.length}</span>
            </button>
          </li>
        )}
      </ul>
    </>
  );
}

const foldButtonId = 'fold-sidebar-apps';

const isChatPath = (path: string) => isUnderPath(path, '/chat');

/** Chat has its own collapsed state, which is lost when the sidebar unmounts; elsewhere it is stored. */
function useFold(onChatPath: boolean) {
  const stored = useSidebarStore();
  const [chatFolded, setChatFolded] = useState(true);
  return onChatPath
    ? { folded: chatFolded, toggleFolded: () => setChatFolded(!chatFolded) }
    : stored;
}
