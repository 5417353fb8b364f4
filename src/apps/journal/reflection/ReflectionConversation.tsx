/*
 * Renders the turns as a scrollable live log, with an optional tail after the last one. The log is
 * focusable and announces additions politely, and useLogEnd supplies its ref and scroll handler.
 */
import { type ReactNode, useMemo } from 'react';
import { useLogEnd } from '#/ui/page/useLogEnd.ts';
import { VoiceNotePlayer } from '#/ui/voice/VoiceNotePlayer.tsx';
import { journalMediaUrl } from '../client.ts';
import type { ReflectionTurn } from '../records.ts';
import styles from './reflection.module.css';

interface ReflectionConversationProps {
  journal: string;
  turns: readonly ReflectionTurn[];
  /**
   * Rendered inside the log, so it scrolls with the turns and belongs to the same live region.
   */
  tail?: ReactNode;
}

export function ReflectionConversation({ journal, turns, tail }: ReflectionConversationProps) {
  // An array literal would be a new object in each render. The memo keeps its identity until the
  // turns or the tail change, so a render without new content passes the same value to the hook.
  const { log, onScroll } = useLogEnd(useMemo(() => [turns, tail], [turns, tail]));
  return (
    <div
      ref={log}
      role="log"
      aria-label="Reflection conversation"
      aria-live="polite"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: it can be scrolled by keyboard.
      tabIndex={0}
      className={styles.log}
      onScroll={onScroll}
    >
      {turns.map((turn) => (
        // Keyed by position, so that a reply isn't announced again when it is confirmed.
        <div key={turn.position} className={turn.role === 'me' ? styles.answer : styles.question}>
          {turn.role === 'interviewer' && <span className={styles.asker}>Ostrel</span>}
          <p>{turn.content}</p>
          {turn.audio_asset_id && (
            <VoiceNotePlayer
              source={journalMediaUrl(journal, turn.audio_asset_id)}
              label="Spoken reply"
              duration={turn.audio_duration_seconds}
            />
          )}
        </div>
      ))}
      {tail}
    </div>
  );
}
