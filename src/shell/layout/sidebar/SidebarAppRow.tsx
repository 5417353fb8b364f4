import { ChevronDown, ChevronRight, TriangleAlert } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { Link, useLocation } from 'react-router';
import { type AppEntry, isSectionActive, sectionHref } from '#/ui/app/app.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { AppPiece } from '#/ui/page/AppPiece.tsx';
import rows from './rows.module.css';
import styles from './SidebarApps.module.css';

interface SidebarAppRowProps {
  app: AppEntry;
  current: boolean;
  expanded: boolean;
  onToggle: () => void;
}

export function SidebarAppRow({ app, current, expanded, onToggle }: SidebarAppRowProps) {
  const line = useRef<HTMLLIElement>(null);
  useEffect(() => {
    if (!current) return;
    // Scrolling before the next frame would cause an extra layout of the new page, without its header.
    const frame = requestAnimationFrame(() => line.current?.scrollIntoView({ block: 'nearest' }));
    return () => cancelAnimationFrame(frame);
  }, [current]);

  const sectionsId = `sidebar-sections-${app.id}`;
  const hasToggle = app.sections && !current;
  const Chevron = expanded ? ChevronDown : ChevronRight;
  return (
    <li ref={line}>
      <div className={hasToggle ? rows.withButton : undefined}>
        <Link to={app.path} className={rows.row} aria-current={current ? 'true' : undefined}>
          <app.icon size={16} strokeWidth={1.75} aria-hidden="true" />
          <span>{app.label}</span>
          {app.useAttention && (
            <AppPiece quiet>
              <AttentionSign useAttention={app.useAttention} />
            </AppPiece>
          )}
        </Link>
        {hasToggle && (
          <IconButton
            className={rows.smallButton}
            label={`${app.label} sections`}
            aria-expanded={expanded}
            aria-controls={sectionsId}
            onClick={onToggle}
          >
            <Chevron size={14} aria-hidden="true" />
          </IconButton>
        )}
      </div>
      {app.sections && (current || expanded) && (
        <AppPiece quiet>
          <SidebarSections app={app} current={current} id={sectionsId} />
        </AppPiece>
      )}
    </li>
  );
}

function AttentionSign({ useAttention }: Required<Pick<AppEntry, 'useAttention'>>) {
  if (!useAttention()) return null;
  return (
    <TriangleAlert
      className={styles.attention}
      size={14}
      role="img"
      aria-label="Recording needs attention"
    />
  );
}

interface SidebarSectionsProps {
  app: AppEntry;
  current: boolean;
  id: string;
}

/** The sections of an app with their counts, which are only loaded while this is mounted. */
function SidebarSections({ app, current, id }: SidebarSectionsProps) {
  const location = useLocation();
  const useSectionCounts = app.useSectionCounts ?? noCounts;
  const counts = useSectionCounts();
  return (
    <ul id={id} aria-label={`${app.label} sections`} className={styles.sections}>
      {app.sections?.map((section) => {
        const active = current && isSectionActive(section, location.pathname);
        return (
          <li key={section.id}>
            <Link
              to={sectionHref(section, location)}
              className={rows.row}
              aria-current={active ? 'page' : undefined}
            >
              <span>{section.label}</span>
              {counts[section.id] !== undefined && (
                <span className={rows.number}>{counts[section.id]}</span>
              )}
            </Link>
          </li>
        );
      })}
    </ul>
  );
}

const noCounts = (): Record<string, number | undefined> => ({});
