/*
 * Provides four chat widgets: recent chats, waiting chats, the chats of one project, and the
 * projects with their counts. All of them read through useChatsAndProjects, which merges two
 * queries into one list without archived chats and one loading or failed state. The three chat
 * widgets differ only in how they filter that list and hand it to ChatsCard, which cuts it to the
 * rows that fit and draws ChatRows. The projects widget tallies the same list and draws its own
 * links.
 */
import { useContext, useMemo } from 'react';
import { Link, useNavigate } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import type { AppEntry } from '#/ui/app/app.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { WidgetCard, type WidgetCardProps } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetLink } from '#/ui/widgets/WidgetLink.tsx';
import listRow from '#/ui/widgets/WidgetListRow.module.css';
import { useWidgetRows, WidgetContext } from '#/ui/widgets/widgetContext.ts';
import { useChatConversations } from '../client.ts';
import { ProjectIcon } from '../projects/ProjectIcon.tsx';
import { projectPath, tallyByProject } from '../projects/records.ts';
import { useListedProjects } from '../projects/useChatProjects.ts';
import { useNewProject } from '../projects/useNewProject.tsx';
import { type ChatSession, isOpenChat, newestFirst } from '../records.ts';
import { useLastingFailure } from '../useLastingFailure.ts';
import { ChatActions } from './ChatActions.tsx';
import { ChatRow } from './ChatRow.tsx';
import styles from './ChatWidgets.module.css';

export function RecentChatsWidget({ app }: { app: AppEntry }) {
  const { chats, state } = useChatsAndProjects();
  return (
    <ChatsCard
      app={app}
      {...state}
      chats={chats.filter(isOpenChat)}
      rows={4}
      none="No chats yet."
      actions={<WidgetLink to="/chat">New chat</WidgetLink>}
    />
  );
}

export function WaitingChatsWidget({ app }: { app: AppEntry }) {
  const { chats, state } = useChatsAndProjects();
  // The count becomes the card's figure, except that 0 is turned into undefined so that an empty
  // widget shows no number.
  const waiting = chats.filter(({ status }) => status === 'waiting');
  return (
    <ChatsCard
      app={app}
      {...state}
      chats={waiting}
      rows={3}
      none="Nothing waits on you."
      figure={waiting.length || undefined}
    />
  );
}

export function ProjectChatsWidget({ app }: { app: AppEntry }) {
  const { chats, projects, state } = useChatsAndProjects();
  const { option } = useContext(WidgetContext);
  // The option is the id of the project chosen for this widget. It may be unset, or name a project
  // that is no longer listed.
  const project = projects.find(({ id }) => id === option);
  // Used only when no project was found: a set option means the project is gone, an unset one that
  // none was chosen yet.
  const gone = option ? 'This project no longer exists.' : 'The chats of one project stand here.';
  return (
    <ChatsCard
      app={app}
      {...state}
      chats={project ? chats.filter(({ project_id }) => project_id === project.id) : []}
      rows={4}
      none={project ? 'No chats in this project yet.' : gone}
      actions={project && <WidgetLink to={projectPath(project.id)}>New chat</WidgetLink>}
    />
  );
}

export function ChatProjectsWidget({ app }: { app: AppEntry }) {
  const navigate = useNavigate();
  const { chats, projects, state } = useChatsAndProjects();
  // Goes to the new project only when an id is passed; otherwise the user stays where they are.
  const newProject = useNewProject((id) => id && navigate(projectPath(id)));
  const tallies = tallyByProject(chats);
  return (
    <>
      <WidgetCard
        app={app}
        {...state}
        actions={
          <Button variant="link" size="sm" disabled={!newProject.canOpen} onClick={newProject.open}>
            New project
          </Button>
        }
      >
        {!projects.length && <p className={styles.none}>No projects yet.</p>}
        <div>
          {projects.slice(0, useWidgetRows(5)).map((project) => {
            // A project without chats may have no tally, so both numbers fall back to 0. It then
            // shows 0 at the end of the row and no "open" label.
            const { kept = 0, open = 0 } = tallies.get(project.id) ?? {};
            return (
              <Link
                key={project.id}
                to={projectPath(project.id)}
                title={project.name}
                className={listRow.row}
                inert={isUnsaved(project.id)}
              >
                <ProjectIcon project={project} />
                <span className={styles.name}>{project.name}</span>
                {open > 0 && <span className={styles.open}>{open} open</span>}
                <span className={listRow.end}>{kept}</span>
              </Link>
            );
          })}
        </div>
      </WidgetCard>
      {newProject.dialog}
    </>
  );
}

/** The chats that are not archived, the latest first. */
function useChatsAndProjects() {
  const list = useChatConversations();
  const projects = useListedProjects();
  // Sorting is repeated only when the query's data changes, not on each render. Before the first
  // answer the list is empty, not undefined.
  const chats = useMemo(
    () => newestFirst(list.data?.filter(({ status }) => status !== 'archived') ?? []),
    [list.data],
  );
  const listFailure = useLastingFailure(list);
  // A failed read of the chats counts only when there is no data to show; with an earlier list at
  // hand the widget keeps showing it.
  const failed = Boolean(listFailure && !list.data) || projects.isLoadingError;
  // Failure wins over loading. If the chats failed while the projects are still pending, the card
  // gets failed true and loading false, never both.
  const loading = !failed && (list.isPending || projects.isPending);
  return { chats, projects: projects.data ?? [], state: { loading, failed } };
}

interface ChatsCardProps extends WidgetCardProps {
  chats: ChatSession[];
  /** At the widget's least height. */
  rows: number;
  none: string;
}

/**
 * The rows need ChatActions around them, or useChatActions throws. Each card brings its own, so a
 * menu or failure in one widget doesn't show in another that lists the same chat.
 */
function ChatsCard({ chats, rows, none, ...card }: ChatsCardProps) {
  // The row count passed in is the one for the least height; useWidgetRows turns it into the
  // number for the current size.
  const shown = chats.slice(0, useWidgetRows(rows));
  return (
    <ChatActions>
      <WidgetCard {...card}>
        {shown.length ? (
          <div className={styles.rows}>
            {shown.map((chat) => (
              <ChatRow key={chat.id} chat={chat} preview />
            ))}
          </div>
        ) : (
          <p className={styles.none}>{none}</p>
        )}
      </WidgetCard>
    </ChatActions>
  );
}
