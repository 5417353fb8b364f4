/*
 * Lays out the header from the current path: the leading control, then a middle with the title or
 * breadcrumbs, then the actions. The registry is asked which app owns the path and which header
 * pieces apply to it. A piece's own middle goes first; otherwise a phone gets a single heading,
 * and wider screens get a heading with a trail. Both variants share one rule for when the
 * breadcrumbs stand in for the title, so that the page's name is not said twice.
 */
import { useLocation } from 'react-router';
import { type Breadcrumb, useShownTrail } from '#/ui/frame/breadcrumbs.tsx';
import { ReadFailuresPlace } from '#/ui/frame/failurePlaces.tsx';
import { useShownTitle } from '#/ui/frame/pageTitle.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { AppPiece, AppPieces } from '#/ui/page/AppPiece.tsx';
import { DashboardHeaderActions, DashboardTitle } from '../../home/DashboardHeader.tsx';
import { useRegistry } from '../../registry.ts';
import { UpdateButton } from '../../updates/UpdateButton.tsx';
import { UserMenu } from '../user/UserMenu.tsx';
import styles from './AppHeader.module.css';
import { BreadcrumbTrail, CrumbIcon } from './BreadcrumbTrail.tsx';
import { HeaderLeading } from './HeaderLeading.tsx';

/** The header of every page: back link, title and actions. */
export function AppHeader() {
  const { pathname } = useLocation();
  const { appForPath, headerPieces } = useRegistry();
  const phone = useDeviceClass() === 'mobile';
  // On a phone, HeaderLeading then writes the parent's name beside the back arrow, so the own
  // title below is left out. A piece's Middle is still drawn.
  const parentIsTitle =
    phone && Boolean(appForPath(pathname)?.headerTrail?.phoneParentLabel?.(pathname));
  const pieces = headerPieces.filter(({ isFor }) => isFor(pathname));
  // Several pieces may match a path, but the middle has room for one: the first with a Middle
  // wins, in registry order. Actions are collected from all matching pieces.
  const Middle = pieces.find((piece) => piece.Middle)?.Middle;
  const ownMiddle = phone ? <PhoneTitle /> : <TitleAndTrail />;

  return (
    <header className={classes(styles.header, parentIsTitle && styles.withoutRule)}>
      <HeaderLeading phone={phone} showsParent={parentIsTitle} />
      {/* Navigation does not load a new document, so this announces the new page's title. */}
      <div className={styles.middle} aria-live="polite">
        {Middle && (
          <AppPiece>
            <Middle />
          </AppPiece>
        )}
        {!Middle && !parentIsTitle && ownMiddle}
        <ReadFailuresPlace />
      </div>
      <div className={styles.actions}>
        <AppPieces pieces={pieces.flatMap(({ Actions }) => Actions ?? [])} quiet />
        <DashboardHeaderActions />
        <UpdateButton />
        <UserMenu />
      </div>
    </header>
  );
}

function PhoneTitle() {
  const title = useShownTitle();
  const trail = useShownTrail();
  // Undefined when the trail does not replace the title, which leads to the plain heading below.
  const last = useTrailIsTitle() ? trail.at(-1) : undefined;
  if (!last) return <Heading text={title} />;
  // A short label names a part of the parent page, so it gets the parent's icon.
  const icon = last.phoneLabel ? trail.at(-2)?.icon : last.icon;
  return <Heading text={last.phoneLabel ?? last.label} icon={icon} />;
}

function TitleAndTrail() {
  const title = useShownTitle();
  const trail = useShownTrail();
  // The second test covers apps without a headerTrail: if the last crumb reads the same as the
  // title, the separate heading is dropped and that crumb becomes the h1.
  const trailIsTitle = useTrailIsTitle() || trail.at(-1)?.label === title;
  return (
    <>
      {!trailIsTitle && <Heading text={title} />}
      <BreadcrumbTrail trail={trail} lastIsHeading={trailIsTitle} />
    </>
  );
}

function Heading({ text, icon }: { text: string; icon?: Breadcrumb['icon'] }) {
  if (!text) return null;
  return (
    <h1 className={styles.title}>
      <DashboardTitle
        fallback={
          <>
            <CrumbIcon icon={icon} />
            <span>{text}</span>
          </>
        }
      />
    </h1>
  );
}

/**
 * Needs at least one crumb besides the app's headerTrail, so with an empty trail the callers fall
 * back to the shown title.
 */
function useTrailIsTitle(): boolean {
  const { appForPath } = useRegistry();
  const trail = useShownTrail();
  return Boolean(appForPath(useLocation().pathname)?.headerTrail) && trail.length > 0;
}
