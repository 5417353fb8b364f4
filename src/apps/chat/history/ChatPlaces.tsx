/*
 * Renders the sidebar places where chats are filed: one link per project, an Unfiled link when
 * some chat has no project, and the Settled and Archived lists. The chats are tallied once per
 * render, and those tallies order the projects and fill their counts. Each link is a PlaceLink,
 * and a chat dropped on one arrives as its id, is looked up in the same chats and becomes a
 * ChatBatch for the onDrop prop. The component sends no change itself; its parent decides what a
 * batch does.
 */
import { Archive, Check, ChevronRight, Plus } from 'lucide-react';
import { memo, type ReactNode } from 'react';
import { NavLink } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { useDropTarget } from '#/ui/gestures/dragAndDrop.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import type { ChatBatch } from '../client.ts';
import { ProjectIcon } from '../projects/ProjectIcon.tsx';
import {
  byLatestChat,
  type ChatProject,
  projectPath,
  tallyByProject,
} from '../projects/records.ts';
import { useNewProject } from '../projects/useNewProject.tsx';
import type { ChatSession } from '../records.ts';
import styles from './ChatHistory.module.css';

interface ChatPlacesProps {
  /** Nothing is counted before they have been read. */
  chats: readonly ChatSession[] | undefined;
  projects: readonly ChatProject[];
  isLoading: boolean;
  onDrop: (batch: ChatBatch) => void;
}

/** The projects and the two lists of what is put away. A chat can be dropped on them. */
export const ChatPlaces = memo(function ChatPlaces({
  chats,
  projects,
  isLoading,
  onDrop,
}: ChatPlacesProps) {
  const newProject = useNewProject();
  const tallies = tallyByProject(chats ?? []);
  // Gives undefined, not 0, while the chats are unread, so the link shows no number instead of a
  // wrong zero.
  const count = (status: string) => chats?.filter((chat) => chat.status === status).length;
  const dropAs =
    (change: { project_id: string | null } | { status: 'archived' }) => (id: string) => {
      // The id is plain text from the drag, so it may match no chat, and before the chats are read
      // it never does. Such a drop is ignored below.
      const chat = chats?.find((one) => one.id === id);
      // A drop on the place where the chat already is sends nothing. An unfiled chat dropped on
      // Unfiled compares null with null and stops here. For an unknown id, undefined differs from
      // null, which is why the chat itself is tested as well.
      const isThere =
        'status' in change
          ? chat?.status === change.status
          : chat?.project_id === change.project_id;
      if (chat && !isThere) onDrop({ session_ids: [id], ...change });
    };
  // Called without a project, this builds the Unfiled link: project_id becomes null, the key under
  // which the tallies hold chats without a project.
  const linkTo = (project?: ChatProject) => {
    const project_id = project?.id ?? null;
    return (
      <PlaceLink
        key={project_id}
        to={projectPath(project_id)}
        name={project?.name ?? 'Unfiled'}
        icon={<ProjectIcon project={project} />}
        count={chats && (tallies.get(project_id)?.kept ?? 0)}
        inert={isUnsaved(project_id ?? '')}
        onDrop={dropAs({ project_id })}
      />
    );
  };

  return (
    <>
      <section>
        <div className={styles.withButton}>
          <h2 className={styles.heading}>Projects</h2>
          <IconButton label="New project" disabled={!newProject.canOpen} onClick={newProject.open}>
            <Plus size={16} aria-hidden="true" />
          </IconButton>
        </div>
        <KeptRoom name="projects" isWaiting={isLoading}>
          {byLatestChat(projects, tallies).map((project) => linkTo(project))}
          {tallies.has(null) && linkTo()}
        </KeptRoom>
        {newProject.dialog}
      </section>
      <section>
        <h2 className={styles.heading}>Put away</h2>
        <PlaceLink
          to="/chat/settled"
          name="Settled"
          icon={<Check size={16} aria-hidden="true" />}
          count={count('settled')}
        />
        <PlaceLink
          to="/chat/archived"
          name="Archived"
          icon={<Archive size={16} aria-hidden="true" />}
          count={count('archived')}
          onDrop={dropAs({ status: 'archived' })}
        />
      </section>
    </>
  );
});

interface PlaceLinkProps {
  to: string;
  name: string;
  icon: ReactNode;
  count: number | undefined;
  inert?: boolean;
  onDrop?: (chat: string) => void;
}

function PlaceLink({ to, name, icon, count, inert, onDrop }: PlaceLinkProps) {
  // The hook runs for every link, since hooks can't be conditional, but its handlers are attached
  // only when onDrop is given. Settled gets none and so takes no drops.
  const { over, handlers } = useDropTarget({ type: 'text/plain', onDrop: (id) => onDrop?.(id) });
  return (
    <NavLink
      {...(onDrop && handlers)}
      to={to}
      className={styles.place ?? ''}
      data-over={over}
      inert={inert}
    >
      {icon}
      <span className={styles.name}>{name}</span> <small>{count}</small>
      <ChevronRight size={14} aria-hidden="true" />
    </NavLink>
  );
}
