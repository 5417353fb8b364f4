/*
 * Draws a message of the user: the attached files first, then a bubble with the picked skill and
 * the foldable text.
 */
import type { ChatFile } from '#/ui/files/records.ts';
import { AttachedFiles } from '../attachments/AttachedFiles.tsx';
import { FoldedText } from '../FoldedText.tsx';
import type { PickedSkill } from '../shared/handoff.ts';
import { SkillChip } from '../skills/SkillChip.tsx';
import styles from './UserMessageView.module.css';

interface UserMessageViewProps {
  content: string;
  files?: readonly ChatFile[] | undefined;
  skill?: PickedSkill | null | undefined;
}

export function UserMessageView({ content, files, skill }: UserMessageViewProps) {
  // A message may consist of files alone, and then it has no bubble. The hidden words tell screen
  // readers who is speaking, which sighted users see from the styling.
  return (
    <div className={styles.message}>
      <AttachedFiles files={files} />
      {(content || skill) && (
        <div className={styles.bubble}>
          {skill && <SkillChip skill={skill} />}
          <span className="visuallyHidden">You said: </span>
          {content && <FoldedText text={content} />}
        </div>
      )}
    </div>
  );
}
