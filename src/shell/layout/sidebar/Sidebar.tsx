import { House, Search } from 'lucide-react';
import { Link, useLocation } from 'react-router';
import { isUnderPath } from '#/ui/app/app.ts';
import { LogoMark } from '#/ui/kit/LogoMark.tsx';
import { AppPiece } from '#/ui/page/AppPiece.tsx';
import { DashboardList } from '../../home/DashboardList.tsx';
import { useRegistry } from '../../registry.ts';
import { useSearchDialog } from '../../search/searchDialog.ts';
import { shortcutKeys, shortcutLabel } from '../shortcuts.ts';
import rows from './rows.module.css';
import styles from './Sidebar.module.css';
import { SidebarApps } from './SidebarApps.tsx';
import { SidebarToggle } from './SidebarToggle.tsx';

export function Sidebar() {
  const openSearch = useSearchDialog((dialog) => dialog.setOpen);
  return (
    <aside id="sidebar" aria-label="Sidebar" className={styles.sidebar}>
      <div className={styles.top}>
        <Link to="/" aria-label="Ostrel home" className={styles.home}>
          <LogoMark size={24} />
          Ostrel
        </Link>
        <SidebarToggle action="Hide" />
      </div>
      <SidebarSearchButton onOpen={() => openSearch(true)} />
      <MainNavigation />
      <LowerSlot />
    </aside>
  );
}

function SidebarSearchButton({ onOpen }: { onOpen: () => void }) {
  return (
    <button
      type="button"
      className={styles.search}
      aria-haspopup="dialog"
      aria-keyshortcuts={shortcutKeys('K')}
      onClick={onOpen}
    >
      <Search size={16} strokeWidth={1.75} aria-hidden="true" />
      <span>Search or jump to…</span>
      <kbd>{shortcutLabel('K')}</kbd>
    </button>
  );
}

function MainNavigation() {
  const { pathname } = useLocation();
  const { mainPlaces } = useRegistry();
  const current = pathname.replace(/(.)\/$/, '$1');
  const places = [
    ...mainPlaces.map(({ path, sidebar }) => ({ path, ...sidebar })),
    { path: '/', label: 'Home', icon: House },
  ];
  return (
    <nav aria-label="Main navigation" className={styles.navigation}>
      {places.map(({ path, label, icon: Icon }) => (
        <Link
          key={path}
          to={path}
          className={rows.row}
          aria-current={current === path ? 'page' : undefined}
        >
          <Icon size={16} strokeWidth={1.75} aria-hidden="true" />
          <span>{label}</span>
        </Link>
      ))}
      <DashboardList
        looks={{ row: rows.withButton, link: rows.row, menuButton: rows.smallButton }}
      />
      <SidebarApps />
    </nav>
  );
}

/** The current app's own list, if it has one, or else the default one. */
function LowerSlot() {
  const { pathname } = useLocation();
  const { sidebarSlots } = useRegistry();
  const slot =
    sidebarSlots.find(({ under }) => under && isUnderPath(pathname, under)) ??
    sidebarSlots.find(({ under }) => !under);
  if (!slot) return null;
  return (
    <div className={styles.lowerSlot}>
      <AppPiece>
        <slot.Content />
      </AppPiece>
    </div>
  );
}
