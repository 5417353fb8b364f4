/*
 * Renders the path to the current page as a list of steps, with links for the earlier ones that
 * have a path. The last step is never a link, and can take the role of the page's h1 when the
 * caller draws no heading of its own. Each step is preceded by a mark: a coloured dot if its
 * category has a colour, or else an icon.
 */
import { ChevronRight } from 'lucide-react';
import { Link } from 'react-router';
import type { Breadcrumb } from '#/ui/frame/breadcrumbs.tsx';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { categoryColors } from '#/ui/theme/tokenReferences.ts';
import { useRegistry } from '../../registry.ts';
import styles from './BreadcrumbTrail.module.css';

interface BreadcrumbTrailProps {
  trail: readonly Breadcrumb[];
  /** Renders the last step as the heading of the page. */
  lastIsHeading: boolean;
}

export function BreadcrumbTrail({ trail, lastIsHeading }: BreadcrumbTrailProps) {
  if (trail.length === 0) return null;
  return (
    <nav aria-label="Breadcrumb" className={styles.trail}>
      <ol>
        {trail.map((crumb, index) => {
          const last = index === trail.length - 1;
          // Only the final step may become the h1; in a trail of three with lastIsHeading, steps 0
          // and 1 stay spans or links.
          const Step = last && lastIsHeading ? 'h1' : 'span';
          const content = (
            <>
              <CrumbMark crumb={crumb} />
              <span>{crumb.label}</span>
            </>
          );
          return (
            // biome-ignore lint/suspicious/noArrayIndexKey: a step is identified by its depth.
            <li key={index}>
              {index > 0 && <ChevronRight size={14} aria-hidden="true" />}
              {last || !crumb.path ? (
                <Step className={styles.step} aria-current="page">
                  {content}
                </Step>
              ) : (
                <Link className={styles.step} to={crumb.path} state={crumb.state}>
                  {content}
                </Link>
              )}
            </li>
          );
        })}
      </ol>
    </nav>
  );
}

function CrumbMark({ crumb }: { crumb: Breadcrumb }) {
  // A category that has no entry in categoryColors is treated like none at all, and the icon is
  // drawn.
  const color = crumb.categoryColor === undefined ? null : categoryColors[crumb.categoryColor];
  if (color) return <i className={styles.dot} style={{ background: color }} />;
  return <CrumbIcon icon={crumb.icon} />;
}

/** A record's icon, or an icon that an app registers under a name of its own, such as "health:sleep". */
export function CrumbIcon({ icon }: { icon: Breadcrumb['icon'] }) {
  // Read before the early return, because a hook must run on every render, with or without an
  // icon.
  const { crumbIcons } = useRegistry();
  if (!icon) return null;
  return crumbIcons[icon] ?? <AppIcon icon={icon} size="xs" />;
}
