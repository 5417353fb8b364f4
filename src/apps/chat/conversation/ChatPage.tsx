import { useLocation, useNavigate, useParams } from 'react-router';
import { FileViewerProvider } from '#/ui/files/FileViewer.tsx';
import { useBreadcrumbs } from '#/ui/frame/breadcrumbs.tsx';
import { usePageTitle } from '#/ui/frame/pageTitle.tsx';
import { useListedChat } from '../client.ts';
import { FollowUpProvider } from '../followUps/FollowUpProvider.tsx';
import { formatChatTitle } from '../records.ts';
import { ConversationView } from './ConversationView.tsx';

/** One chat, or a new one without an id. The page is not remounted when the chat gets its id. */
export function ChatPage() {
  const conversationId = useParams().conversationId ?? null;
  const chat = useListedChat(conversationId);
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const untitled = conversationId ? 'Chat' : 'New chat';
  usePageTitle(chat ? formatChatTitle(chat) : untitled);
  useBreadcrumbs(noTrail);

  const showAddress = (id: string) => {
    // The user may be on the way to a screen that is still loading.
    if (window.location.pathname !== pathname) return;
    navigate(`/chat/${encodeURIComponent(id)}`, { replace: true });
  };

  return (
    <FollowUpProvider chatId={conversationId ?? undefined} enabled={!chat?.read_only}>
      <FileViewerProvider>
        <ConversationView
          conversationId={conversationId}
          chat={chat}
          onConversationCreated={showAddress}
        />
      </FileViewerProvider>
    </FollowUpProvider>
  );
}

const noTrail = [] as const;
