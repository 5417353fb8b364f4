/*
 * Draws a project's icon as a tile; the color is passed on only along with an icon, so a project
 * without one gets an uncolored folder.
 */
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { type ChatProject, defaultProjectIcon } from './records.ts';

interface ProjectIconProps {
  /** Without a project, a neutral folder. */
  project?: ChatProject | undefined;
  large?: boolean;
}

export function ProjectIcon({ project, large = false }: ProjectIconProps) {
  return (
    <AppIcon
      variant="tile"
      size={large ? 'lg' : 'sm'}
      icon={project?.icon}
      color={project?.icon ? project.color : null}
      fallback={defaultProjectIcon}
    />
  );
}
