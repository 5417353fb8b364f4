/*
 * Shows the chats of one place, with the composer, instructions and editor where the place has
 * them. `ChatListPage` turns the route into a place, and `PlacePage` filters the shared chat list
 * for it. `PlacePage` also owns the selection, which the header begins, the list displays and the
 * toolbar acts on. A project id that matches nothing is called missing only once the projects have
 * loaded.
 */
import { FolderX } from 'lucide-react';
import { useMemo, useState } from 'react';
import { useNavigate, useParams } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { useWideScreen } from '#/ui/kit/useWidth.ts';
import { AFrameLater } from '#/ui/page/AFrameLater.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useFrameByFrame } from '#/ui/page/useFrameByFrame.ts';
import { useChatConversations } from '../client.ts';
import styles from './ChatListPage.module.css';
import { ChatSelectionToolbar } from './ChatSelectionToolbar.tsx';
import { filterLabels } from './chatList.ts';
import { type ChatPlace, FoundChats } from './FoundChats.tsx';
import { ProjectComposer } from './ProjectComposer.tsx';
import { ProjectEditorDialog } from './ProjectEditorDialog.tsx';
import { ProjectHeader } from './ProjectHeader.tsx';
import { ProjectInstructions, ProjectInstructionsSheet } from './ProjectInstructions.tsx';
import { type ChatProject, projectPath, unfiled } from './records.ts';
import { useChatProjects } from './useChatProjects.ts';
import { useChatSelection } from './useChatSelection.ts';

/** The chats of one place: a project, Unfiled, Settled or Archived. */
export function ChatListPage({ putAway }: { putAway?: 'settled' | 'archived' }) {
  // Settled and Archived have no such parameter and get the default too, so `putAway` has to be
  // tested first.
  const { projectId = unfiled } = useParams();
  const projects = useChatProjects();
  // The key differs for each place, so going from one to another mounts a new page: the selection,
  // an open editor and the frame count do not carry over.
  if (putAway) return <PlacePage key={putAway} name={filterLabels[putAway]} putAway={putAway} />;
  // Null means chats without a project. Settled and Archived leave `projectId` undefined instead,
  // and code below relies on the difference.
  if (projectId === unfiled) return <PlacePage key={unfiled} name="Unfiled" projectId={null} />;
  const project = projects.data?.find(({ id }) => id === projectId);
  if (project) {
    return (
      <PlacePage key={projectId} name={project.name} projectId={projectId} project={project} />
    );
  }
  return (
    <PageFrame narrow>
      <Loaded read={projects} loading="Loading chats…" failed="Could not load chats." canRetry>
        {() => (
          // A page whose project was just deleted is about to be left.
          <AFrameLater>
            <EmptyState icon={FolderX} title="Project not found" />
          </AFrameLater>
        )}
      </Loaded>
    </PageFrame>
  );
}

/**
 * Routes render their components without props, so each of these fixes the place.
 */
export const SettledChatsPage = () => <ChatListPage putAway="settled" />;
export const ArchivedChatsPage = () => <ChatListPage putAway="archived" />;

interface PlacePageProps extends ChatPlace {
  name: string;
  /**
   * Set only for a real project; Unfiled, Settled and Archived go without it and use the narrow
   * frame.
   */
  project?: ChatProject;
}

function PlacePage({ name, project, ...place }: PlacePageProps) {
  const { putAway, projectId } = place;
  const navigate = useNavigate();
  const phone = useDeviceClass() === 'mobile';
  const wide = useWideScreen();
  const listed = useChatConversations().data;
  // Stays undefined until the list has loaded, which keeps loading apart from an empty place.
  // Settled and Archived take chats of that status from all projects, while a project takes its
  // chats whatever their status.
  const chats = useMemo(
    () =>
      listed?.filter((chat) => (putAway ? chat.status === putAway : chat.project_id === projectId)),
    [listed, putAway, projectId],
  );
  const selection = useChatSelection(chats ?? [], phone);
  const [isEditing, setEditing] = useState(false);
  // One part a frame: first the header replaces the old page, then the message box, then the chats.
  const stage = useFrameByFrame(2);

  // The composer is left out only when `projectId` is undefined, so Unfiled, with null, has one.
  // The instructions are drawn in one of two ways: beside the list on a wide screen, otherwise as
  // a sheet above the chats.
  return (
    <PageFrame narrow={!project}>
      <ProjectHeader
        name={name}
        project={project}
        phone={phone}
        onEdit={() => setEditing(true)}
        onSelect={selection.begin}
      />
      {stage > 0 && (
        <div className={styles.columns}>
          <div className={styles.list}>
            {projectId !== undefined && <ProjectComposer projectId={projectId} name={name} />}
            {project && !wide && <ProjectInstructionsSheet project={project} />}
            {stage > 1 && <FoundChats {...place} chats={chats} selection={selection} />}
          </div>
          {project && wide && (
            <aside aria-label="Project details" className={styles.side}>
              <ProjectInstructions project={project} />
            </aside>
          )}
        </div>
      )}
      <ChatSelectionToolbar selection={selection} currentProject={projectId} />
      {isEditing && (
        <ProjectEditorDialog
          project={project}
          onDeleted={() => {
            // The user may have gone on meanwhile.
            if (window.location.pathname === projectPath(projectId ?? null)) {
              // Replaces the current history entry, so that Back does not return to it after the
              // project is gone.
              navigate(projectPath(null), { replace: true });
            }
          }}
          onClose={() => setEditing(false)}
        />
      )}
    </PageFrame>
  );
}
