/*
 * Shows which conversation the route points at. ChatTitleBar takes the id from the path and looks
 * up the listed chat; without one it shows only the heading "Chat". Otherwise it wraps Title in
 * its own ChatActions, so the title button opens the same menu as a row in a list, and places the
 * follow-up chip beside it. The chat's id is the key of the bar, so moving to another chat starts
 * menu, failure and follow-up state afresh.
 */
import { ChevronDown, ChevronRight } from 'lucide-react';
import { Link, useMatch } from 'react-router';
import { useListedChat } from '../client.ts';
import { FloatingFailure } from '../FloatingNotice.tsx';
import { FollowUpChip } from '../followUps/FollowUpChip.tsx';
import { FollowUpProvider } from '../followUps/FollowUpProvider.tsx';
import { ProjectIcon } from '../projects/ProjectIcon.tsx';
import { projectPath } from '../projects/records.ts';
import { type ChatSession, formatChatTitle } from '../records.ts';
import { ChatActions } from './ChatActions.tsx';
import styles from './ChatTitleBar.module.css';
import { useChatActions } from './chatActionsContext.ts';

/** The middle of the header above a conversation: its project, title with menu, and follow-up. */
export function ChatTitleBar() {
  // Outside /chat/:id there is no match and the id is undefined. A list path such as /chat/settled
  // does match, with "settled" as the id.
  const chat = useListedChat(useMatch('/chat/:id')?.params.id);
  if (!chat) return <h1 className={styles.title}>Chat</h1>;
  return (
    <div key={chat.id} className={styles.bar}>
      <ChatActions>
        <Title chat={chat} />
      </ChatActions>
      <FollowUpProvider chatId={chat.id} enabled={!chat.read_only}>
        <FollowUpChip />
      </FollowUpProvider>
    </div>
  );
}

/**
 * A component of its own because useChatActions throws outside ChatActions, which ChatTitleBar
 * itself only renders and so can't read from.
 */
function Title({ chat }: { chat: ChatSession }) {
  const { projects, anchorId, openMenu, menuOf, failure, dismissFailure } = useChatActions();
  // Undefined for an unfiled chat and while the projects are not loaded; the link to the project
  // is then left out.
  const project = projects?.find(({ id }) => id === chat.project_id);
  return (
    <div className={styles.trail}>
      {project && (
        <Link to={projectPath(project.id)} className={styles.crumb}>
          <ProjectIcon project={project} />
          <span className={styles.words}>{project.name}</span>
          <ChevronRight size={14} aria-hidden="true" />
        </Link>
      )}
      <h1 className={styles.title}>
        <button
          type="button"
          id={anchorId(chat.id)}
          aria-haspopup="menu"
          aria-expanded={menuOf === chat.id}
          onClick={() => openMenu(chat)}
        >
          <span className={styles.icon}>
            <ProjectIcon project={project} />
          </span>
          <span className={styles.words}>{formatChatTitle(chat)}</span>
          <ChevronDown size={16} aria-hidden="true" />
        </button>
      </h1>
      {failure && <FloatingFailure onDismiss={dismissFailure}>{failure.text}</FloatingFailure>}
    </div>
  );
}
