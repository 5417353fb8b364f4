import { Ellipsis } from 'lucide-react';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { Menu, MenuItem } from '#/ui/kit/Menu.tsx';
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
  const description = project?.description.trim();
  const menu = (
    <Menu
      trigger={
        <IconButton label="Project actions">
          <Ellipsis size={20} aria-hidden="true" />
        </IconButton>
      }
    >
      {project && <MenuItem onSelect={onEdit}>Edit project</MenuItem>}
      <MenuItem onSelect={onSelect}>Select chats</MenuItem>
    </Menu>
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
        summary={description && <span className={styles.description}>{description}</span>}
        actions={phone ? menu : edit}
      />
    </div>
  );
}
