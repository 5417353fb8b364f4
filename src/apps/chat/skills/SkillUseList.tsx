/*
 * Lists the uses of a skill, each linking to the very reply in its chat. Below that link stand the
 * items the reply saved, or a note that there were none. An item becomes a link only when its
 * address is a path within the app; otherwise its title is plain text.
 */
import { MessageSquare } from 'lucide-react';
import { Link } from 'react-router';
import { isInAppPath } from '#/platform/addresses.ts';
import { drawEach } from '#/ui/markdown/drawEach.tsx';
import parts from './parts.module.css';
import { formatDayMonth, type SkillUse } from './records.ts';
import styles from './SkillUseList.module.css';

interface SkillUseListProps {
  uses: readonly SkillUse[];
  /**
   * Adds the label of the version used to each row, with a filled dot for the override.
   */
  showVersions: boolean;
}

/** The replies that loaded a skill, each with what it saved. */
export function SkillUseList({ uses, showVersions }: SkillUseListProps) {
  return (
    <ul className={styles.list}>
      {uses.map((use) => (
        <li key={use.id}>
          <Link to={replyPath(use)} className={styles.chat}>
            <MessageSquare size={16} strokeWidth={1.75} aria-hidden="true" />
            <span>{use.chat_title}</span>
            <time dateTime={use.created_at}>{formatDayMonth(use.created_at)}</time>
          </Link>
          <div className={styles.details}>
            {drawEach(use.items, ({ href, title }) =>
              isInAppPath(href) ? <Link to={href}>{title}</Link> : <span>{title}</span>,
            )}
            {!use.items.length && <span>Nothing saved</span>}
            {showVersions && (
              <span className={styles.version}>
                <span className={parts.dot} data-filled={use.version_label === 'Your override'} />
                {use.version_label}
              </span>
            )}
          </div>
        </li>
      ))}
    </ul>
  );
}

/**
 * Both ids are encoded, so that a character such as a slash cannot change the route: "a/b" becomes
 * "a%2Fb". The message goes into the fragment.
 */
const replyPath = ({ session_id, message_id }: SkillUse) =>
  `/chat/${encodeURIComponent(session_id)}#message-${encodeURIComponent(message_id)}`;
