import { ArrowLeft, Menu } from 'lucide-react';
import { Link, useLocation } from 'react-router';
import { isUnderPath } from '#/ui/app/app.ts';
import { type Breadcrumb, useShownTrail } from '#/ui/frame/breadcrumbs.tsx';
import { useOpenPhoneSheet } from '#/ui/frame/phoneSheet.ts';
import { classes } from '#/ui/kit/classes.ts';
import iconButton from '#/ui/kit/IconButton.module.css';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { useRegistry } from '../../registry.ts';
import { SidebarToggle } from '../sidebar/SidebarToggle.tsx';
import { useSidebarStore } from '../sidebar/sidebarStore.ts';
import styles from './HeaderLeading.module.css';

interface HeaderLeadingProps {
  phone: boolean;
  /** Also shows the name of the page that the back link leads to. */
  showsParent: boolean;
}

/** The start of the header: the sidebar button on a computer, the back link on a phone. */
export function HeaderLeading({ phone, showsParent }: HeaderLeadingProps) {
  const sidebarHidden = useSidebarStore((sidebar) => sidebar.hidden);
  const back = usePhoneBack(showsParent);
  if (!phone) return sidebarHidden && <SidebarToggle action="Show" />;
  if (!back) return <SheetButton />;
  return (
    <Link
      to={back.path}
      state={back.state}
      aria-label={`Back to ${back.label}`}
      className={classes(iconButton.button, styles.back, showsParent && styles.withLabel)}
    >
      <ArrowLeft size={20} strokeWidth={1.75} aria-hidden="true" />
      {showsParent && <span>{back.label}</span>}
    </Link>
  );
}

/** Opens a sheet with the content that the sidebar has on a computer. */
function SheetButton() {
  const { pathname } = useLocation();
  const { phoneSheets } = useRegistry();
  const openSheet = useOpenPhoneSheet();
  const sheet = phoneSheets.find(({ under }) => isUnderPath(pathname, under));
  if (!sheet) return null;
  return (
    <IconButton
      label={sheet.buttonLabel}
      className={styles.back}
      aria-haspopup="dialog"
      onClick={() => openSheet(sheet.kind)}
    >
      <Menu size={20} strokeWidth={1.75} aria-hidden="true" />
    </IconButton>
  );
}

interface WayBack {
  path: string;
  label: string;
  state?: unknown;
}

function usePhoneBack(showsParent: boolean): WayBack | undefined {
  const { pathname } = useLocation();
  const { appForPath, headerPieces } = useRegistry();
  const trail = useShownTrail();
  if (pathname === '/profile/app' || pathname === '/profile/shopping') {
    return { path: '/profile', label: 'Profile & settings' };
  }
  for (const piece of headerPieces) {
    const back = piece.isFor(pathname) && piece.phoneBack?.(pathname);
    if (back) return back;
  }

  const app = appForPath(pathname);
  let crumb: Breadcrumb | undefined;
  if (app?.headerTrail?.phoneBack === 'parent') crumb = trail.at(-2);
  // Until a record has loaded, the breadcrumbs of its page end at the parent.
  if (showsParent) crumb ??= trail[0];
  if (app?.headerTrail?.phoneBack === 'root' && app.hideSectionStrip?.(pathname)) crumb = trail[0];
  return crumb?.path ? { path: crumb.path, label: crumb.label, state: crumb.state } : undefined;
}
