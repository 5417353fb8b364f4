/*
 * Draws a chat's queued messages as cards with their files, skill and text. The first ones are in
 * view and the others behind a toggle. The buttons hand the message to the operations of `line`,
 * which owns the messages and the edit in progress, so a card changes only when `line` does.
 */
import { ChevronDown, Pencil, Trash2 } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { useAtRest } from '#/ui/page/rest.ts';
import { AttachedFiles } from '../attachments/AttachedFiles.tsx';
import { FoldedText } from '../FoldedText.tsx';
import { skillTitleFromName } from '../records.ts';
import { useSkills } from '../skills/client.ts';
import { SkillChip } from '../skills/SkillChip.tsx';
import type { WaitingMessage } from './records.ts';
import type { WaitingLineControl } from './useWaitingLine.ts';
import styles from './WaitingLine.module.css';

interface WaitingLineProps {
  line: WaitingLineControl;
  canSendNow: boolean;
}

/**
 * With five messages queued at first, two cards show and the toggle says "3 more queued".
 */
const shownAtFirst = 2;

/** The messages that will be answered after the running reply. */
export function WaitingLine({ line, canSendNow }: WaitingLineProps) {
  const { messages } = line;
  const { atRest: first, area } = useAtRest(messages.slice(0, shownAtFirst).map(({ id }) => id));
  // This has to come after the hook above, since React needs the same hooks in each render, also
  // when the line is empty.
  if (messages.length === 0) return null;
  const cardOf = (message: WaitingMessage) => (
    <WaitingMessageCard key={message.id} message={message} line={line} canSendNow={canSendNow} />
  );
  // Both groups are picked by id and not by position, so a message lands in exactly one of them
  // whatever `first` holds, and an id that has left the line is ignored.
  const others = messages.filter(({ id }) => !first.includes(id));
  return (
    <div ref={area} className={styles.line}>
      {messages.filter(({ id }) => first.includes(id)).map(cardOf)}
      {others.length > 0 && (
        <MoreQueuedToggle count={others.length}>{others.map(cardOf)}</MoreQueuedToggle>
      )}
    </div>
  );
}

function WaitingMessageCard({
  message,
  line,
  canSendNow,
}: WaitingLineProps & { message: WaitingMessage }) {
  const { id, content, files, skill: name } = message;
  // Undefined while the skills load, or if none has this name; the chip then gets a title made
  // from the name.
  const skill = useSkills().data?.find((known) => known.name === name);
  // A message that still has a local id is inert, because the server couldn't find it by that id.
  return (
    <article className={styles.card} aria-label="Waiting message" inert={isUnsaved(id)}>
      <AttachedFiles files={files} compact />
      <div className={styles.box} data-edited={line.editing?.id === id || undefined}>
        <div className={styles.words}>
          {name && <SkillChip skill={skill ?? { name, title: skillTitleFromName(name) }} />}
          {content && <FoldedText text={content} />}
        </div>
        <IconButton label="Delete" title="Delete" onClick={() => line.remove(message)}>
          <Trash2 size={16} strokeWidth={1.75} aria-hidden="true" />
        </IconButton>
      </div>
      <div className={styles.actions}>
        {canSendNow && (
          <Button variant="link" size="sm" onClick={() => line.sendNow(message)}>
            Send now
          </Button>
        )}
        <IconButton label="Edit" title="Edit" onClick={() => line.edit(message)}>
          <Pencil size={16} strokeWidth={1.75} aria-hidden="true" />
        </IconButton>
      </div>
    </article>
  );
}

function MoreQueuedToggle({ count, children }: { count: number; children: ReactNode }) {
  // Kept only while there are others to show: when the last one goes, the toggle unmounts, and a
  // later one starts closed.
  const [open, setOpen] = useState(false);
  return (
    <>
      <Button
        variant="ghost"
        size="sm"
        className={styles.more}
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        {count} more queued
        <ChevronDown size={14} aria-hidden="true" />
      </Button>
      {open && children}
    </>
  );
}
