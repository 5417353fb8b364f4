/*
 * Shows a fixed row of links, with the registry's main places between Home and the two closing
 * items, Apps and Search. One path is worked out as current from the address, and the item with
 * that path is marked for assistive technology and drawn with a thicker icon.
 */
import { House, LayoutGrid, type LucideIcon, Search } from 'lucide-react';
import { Link, useLocation } from 'react-router';
import { isUnderPath } from '#/ui/app/app.ts';
import { useRegistry } from '../../registry.ts';
import styles from './BottomBar.module.css';

interface BarItem {
  label: string;
  path: string;
  icon: LucideIcon;
}

/** On a phone: the main places, within reach of the thumb on every page. */
export function BottomBar() {
  const { pathname } = useLocation();
  const { mainPlaces } = useRegistry();
  const places = mainPlaces.map(({ path, bottomBar }) => ({ path, ...bottomBar }));
  const current = currentItemPath(
    pathname,
    places.map(({ path }) => path),
  );
  const items: BarItem[] = [
    { label: 'Home', path: '/', icon: House },
    ...places,
    { label: 'Apps', path: '/apps', icon: LayoutGrid },
    { label: 'Search', path: '/search', icon: Search },
  ];
  return (
    <nav aria-label="Main navigation" className={styles.bar}>
      {items.map(({ label, path, icon: Icon }) => (
        <Link key={path} to={path} aria-current={path === current ? 'page' : undefined}>
          <Icon size={22} strokeWidth={path === current ? 2.25 : 1.75} aria-hidden="true" />
          {label}
        </Link>
      ))}
    </nav>
  );
}

/** All pages without an item of their own belong to "Apps". */
function currentItemPath(path: string, mainPlaces: readonly string[]): string {
  // Home is matched exactly, as every path begins with a slash. Dashboards count as Home too.
  if (path === '/' || isUnderPath(path, '/dashboards')) return '/';
  // The first match wins, so the order of mainPlaces matters if paths are nested. A page under
  // none of them yields "/apps".
  return [...mainPlaces, '/search'].find((place) => isUnderPath(path, place)) ?? '/apps';
}
