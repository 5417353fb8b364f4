/*
 * Draws the top of a project page: icon, name, description and actions. A phone gets a menu that
 * also starts selecting chats, a wider screen just an Edit button. Without a project there is
 * nothing to edit, so both leave that out.
 */
import { Button } from '#/ui/kit/Button.tsx';
import { MenuItem } from '#/ui/kit/Menu.tsx';
import { MoreMenu } from '#/ui/kit/MoreMenu.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import styles from './ProjectHeader.module.css';
import { ProjectIcon } from './ProjectIcon.tsx';
import type { ChatProject } from './records.ts';

interface ProjectHeaderProps {
  name: string;
  project: ChatProject | undefined;
  phone: boolean;
  onEdit: () => void;
  onSelect: () => void;
}

export function ProjectHeader({ name, project, phone, onEdit, onSelect }: ProjectHeaderProps) {
  // A description of only spaces becomes an empty string, and no summary is drawn.
  const description = project?.description.trim();
  const menu = (
    <MoreMenu label="Project actions">
      {project && <MenuItem onSelect={onEdit}>Edit project</MenuItem>}
      <MenuItem onSelect={onSelect}>Select chats</MenuItem>
    </MoreMenu>
  );
  const edit = project && (
    <Button variant="ghost" onClick={onEdit}>
      Edit
    </Button>
  );
  return (
    <div className={styles.header}>
      <ProjectIcon project={project} large />
      <PageHeader
        title={name}
        summary={description ? <span className={styles.description}>{description}</span> : null}
        actions={phone ? menu : edit}
      />
    </div>
  );
}
