import { useMemo, useState } from 'react';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { ChatDropZone } from '../attachments/ChatDropZone.tsx';
import { useChatConversations } from '../client.ts';
import { ComposerArea } from '../composer/ComposerArea.tsx';
import { useComposer } from '../composer/useComposer.ts';
import { FollowUpPausedNotice } from '../followUps/FollowUpPausedNotice.tsx';
import { useChatFollowUp } from '../followUps/followUpContext.ts';
import type { ChatSession } from '../records.ts';
import { ReplyToolsContext } from '../reply/ResultBlocks.tsx';
import { WaitingLine } from '../waiting/WaitingLine.tsx';
import { ChatGreeting } from './ChatGreeting.tsx';
import styles from './ConversationView.module.css';
import { MessageList } from './MessageList.tsx';
import { HomeChatsSection, PickUpList } from './openChats.tsx';
import { StarterList, type StarterPrompt, StarterSplash } from './starters.tsx';
import { type ChatSessionState, useChatSession } from './useChatSession.ts';
import { useReadMarker } from './useReadMarker.ts';

interface ConversationViewProps {
  /** Null for a chat that does not exist yet. */
  conversationId: string | null;
  chat: ChatSession | undefined;
  onConversationCreated: (id: string) => void;
}

/** A greeting or the conversation, with the same composer below. */
export function ConversationView({
  conversationId,
  chat,
  onConversationCreated,
}: ConversationViewProps) {
  const phone = useDeviceClass() === 'mobile';
  const session: ChatSessionState = useChatSession(conversationId, (id) => {
    composer.moveTo(id);
    onConversationCreated(id);
  });
  const composer = useComposer({ conversationId, chat, session });
  const { line, model } = composer;
  const replyTools = useReplyTools(session, chat);
  const followUp = useChatFollowUp()?.followup;
  const [starting, setStarting] = useState<StarterPrompt | null>(null);
  const anotherWorks = useChatConversations().data?.some(
    ({ id, status }) => status === 'working' && id !== conversationId,
  );
  useReadMarker(conversationId, chat, session.isBusy, session.pending?.startedAt);

  const isEmpty =
    !(starting || session.run || session.isLoading || session.loadError) &&
    session.messages.length + line.messages.length === 0 &&
    (!followUp || followUp.status === 'deleted');

  const start = (starter: StarterPrompt) => {
    if (starting || !composer.canSend) return;
    setStarting(starter);
    composer.sendStarter(starter.prompt);
  };

  return (
    <ChatDropZone {...composer.dropZone} className={styles.zone}>
      <div
        className={styles.page}
        data-empty={isEmpty || undefined}
        data-phone={phone || undefined}
      >
        {isEmpty && (
          <div className={styles.intro}>
            <ChatGreeting />
            {phone && <HomeChatsSection />}
          </div>
        )}
        {starting && <StarterSplash starter={starting} onEnd={() => setStarting(null)} />}
        {!isEmpty && !starting && (
          <ReplyToolsContext value={replyTools}>
            <MessageList
              key={session.key}
              session={session}
              conversationId={conversationId}
              defaultModelId={model.models.find((one) => one.default)?.id}
              waitingCount={line.messages.length}
              waitingLine={
                <WaitingLine line={line} canSendNow={session.pending !== null || !anotherWorks} />
              }
            />
          </ReplyToolsContext>
        )}
        <div className={styles.foot}>
          {isEmpty && <StarterList onPick={start} />}
          <ComposerArea {...composer.area}>
            <FollowUpPausedNotice />
          </ComposerArea>
          {isEmpty && !phone && !conversationId && <PickUpList />}
        </div>
      </div>
    </ChatDropZone>
  );
}

/** Lets a card below a reply send a message as the user. The card itself keeps one that wasn't sent. */
function useReplyTools(session: ChatSessionState, chat: ChatSession | undefined) {
  const send = useStableCallback((text: string) => session.send({ ...textOnly, text }, true));
  const disabled = session.isBusy || chat?.read_only === true;
  const { messages } = session;
  return useMemo(() => ({ send, disabled, messages }), [send, disabled, messages]);
}

const textOnly = { files: [], skill: null, model: null, projectId: null };
