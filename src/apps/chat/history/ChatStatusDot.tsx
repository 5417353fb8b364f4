import { LoaderCircle } from 'lucide-react';
import { useState } from 'react';
import { formatMinSec } from '#/ui/dates/clock.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { useChatActivity } from '../client.ts';
import type { ChatSession } from '../records.ts';
import styles from './ChatStatusDot.module.css';

export function ChatStatusDot({ chat }: { chat: ChatSession }) {
  if (chat.status === 'working') return <ChatWorkingBadge chat={chat.id} />;
  const isWaiting = chat.status === 'waiting';
  if (!isWaiting && !chat.unread) return null;
  const name = isWaiting ? 'Waiting for you' : 'Unread';
  return (
    <span
      className={isWaiting ? styles.waiting : styles.unread}
      role="img"
      aria-label={name}
      title={name}
    />
  );
}

function ChatWorkingBadge({ chat }: { chat: string }) {
  const now = useNow(200);
  const [opened] = useState(now);
  // The list has just said that it is working. For how long can wait: a page that opens has more urgent reads.
  const activity = useChatActivity(chat, { fast: true, enabled: now - opened > 1500 }).data;
  // The cached activity may still be that of the reply before this one.
  const start = activity?.running && activity.started_at;
  return (
    <span className={styles.working} role="img" aria-label="Working">
      {start && formatMinSec((now - Date.parse(start)) / 1000)}
      <span className={styles.turning}>
        <LoaderCircle size={14} aria-hidden="true" />
      </span>
    </span>
  );
}
