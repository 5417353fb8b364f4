/** The icons and labels that represent issues on every screen. */

import { ChevronDown, ChevronsUp, ChevronUp, Equal } from 'lucide-react';
import type { ReactNode } from 'react';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { paletteColor, paletteIndex } from '#/ui/icons/palette.ts';
import { Badge } from '#/ui/kit/Badge.tsx';
import { classes } from '#/ui/kit/classes.ts';
import look from './issues.module.css';
import { useIssuesGround } from './issuesContext.ts';
import styles from './marks.module.css';
import { type Issue, type IssueProject, type IssueType, issueTypeOf } from './records.ts';

/**
 * Chooses the drawing by the exact title. "In progress" gets a half disc, "Done" a tint and a
 * check mark, "Cancelled" a cross, and any other title the bare circle. A renamed status therefore
 * loses its mark, though the label still reads out its title.
 */
export function IssueStatusIcon({ title }: { title: string }) {
  return (
    <svg
      className={styles.status}
      data-status={title}
      role="img"
      aria-label={title}
      viewBox="0 0 24 24"
      width={16}
      height={16}
      fill="none"
      stroke="currentColor"
      strokeWidth={1.75}
      strokeLinecap="round"
      strokeLinejoin="round"
    >
      <circle
        cx={12}
        cy={12}
        r={9}
        {...(title === 'Done' && { fill: 'currentColor', fillOpacity: 0.18 })}
      />
      {title === 'In progress' && (
        <path d="M12 6.5a5.5 5.5 0 0 1 0 11z" fill="currentColor" stroke="none" />
      )}
      {title === 'Done' && <path d="m8.5 12.2 2.4 2.4 4.6-5" />}
      {title === 'Cancelled' && <path d="m9 9 6 6m0-6-6 6" />}
    </svg>
  );
}

const priorityIcons = { urgent: ChevronsUp, high: ChevronUp, medium: Equal, low: ChevronDown };

export function PriorityIcon({ priority }: Pick<Issue, 'priority'>) {
  // An unknown priority gets the same icon as medium, but its own value stays in the label and in
  // data-priority.
  const Icon = priorityIcons[priority] ?? Equal;
  return (
    <Icon
      className={styles.priority}
      data-priority={priority}
      role="img"
      aria-label={`${priority} priority`}
      size={16}
      strokeWidth={1.75}
    />
  );
}

interface IssueTypeBadgeProps {
  /**
   * May be undefined so that the result of a lookup can be passed straight in. The badge then
   * draws nothing.
   */
  type: Pick<IssueType, 'name' | 'ui'> | undefined;
  iconOnly?: boolean;
}

/**
 * With iconOnly the name is still there as the tooltip, which is why the title is set on the outer
 * element.
 */
export function IssueTypeBadge({ type, iconOnly = false }: IssueTypeBadgeProps) {
  if (!type) return null;
  return (
    <span className={styles.type} title={type.name} style={{ color: paletteColor(type.ui.color) }}>
      <AppIcon icon={type.ui.icon} color={type.ui.color} fallback="icon:circle" />
      {!iconOnly && <span className={styles.typeName}>{type.name}</span>}
    </span>
  );
}

/**
 * Reads the types from the smaller context, so a row's icon isn't redrawn just because some issue
 * changed. It throws outside that context's provider.
 */
export function TypeIcon({ of }: { of: Pick<Issue, 'issue_type_id'> }) {
  return <IssueTypeBadge type={issueTypeOf(of, useIssuesGround().issueTypes)} iconOnly />;
}

export function Identifier({
  of,
  className,
}: {
  /**
   * Asks for the identifier alone, so partial issues will do as well as whole ones.
   */
  of: Pick<Issue, 'identifier'>;
  className?: string;
}) {
  return <span className={classes(look.identifier, className)}>{of.identifier}</span>;
}

/** The project's own colour, or one chosen by its position in the list. */
export const projectColor = (project: IssueProject, projects: IssueProject[]): number =>
  paletteIndex(project.color) ?? projects.indexOf(project) % 8;

/** A project's icon or, without one, a dot. */
export function ProjectMark({ icon, color }: Pick<IssueProject, 'icon'> & { color: number }) {
  // The colour is a palette index, not a CSS colour, and comes separately because a project may
  // have none of its own. projectColor supplies one.
  if (!icon) return <span className={styles.dot} style={{ background: paletteColor(color) }} />;
  return <AppIcon icon={icon} color={color} variant="tile" size="xs" fallback="icon:folder" />;
}

interface ProjectLabelProps {
  id: number;
  wrap?: boolean;
  className?: string;
}

export function ProjectLabel({ id, wrap = false, className }: ProjectLabelProps) {
  const { projects } = useIssuesGround();
  // Must be the very object from the list, because projectColor finds its position with indexOf. A
  // copy would give -1 instead of a colour. Without a colour of its own, the eleventh project has
  // index 10 and gets colour 10 % 8 = 2.
  const project = projects.find((other) => other.id === id);
  // An id that isn't among the loaded projects leaves no label at all, not an empty one.
  if (!project) return null;
  return (
    <span className={classes(styles.project, wrap && styles.wraps, className)}>
      <ProjectMark icon={project.icon} color={projectColor(project, projects)} />
      <span className={styles.projectName}>{project.name}</span>
    </span>
  );
}

/**
 * Fixes the look of small labels in one place; callers choose only the content and an extra class.
 */
export function Tag({ className, children }: { className?: string; children: ReactNode }) {
  return (
    <Badge variant="muted" size="sm" className={className}>
      {children}
    </Badge>
  );
}
