import { ChevronRight, MessageCircle, PenLine } from 'lucide-react';
import { ChatPromptLink } from '#/apps/chat/shared/ChatPromptLink.tsx';
import styles from '../feelings.module.css';
import { LinkRow, RowWords } from '../LinkRow.tsx';
import { drawPath } from '../paths.ts';
import type { FeelingDay } from '../records.ts';
import { Section } from '../Section.tsx';
import { DayPicture } from './DayPicture.tsx';

/** Offers to finish yesterday while it can still be drawn. */
export function OpenYesterday({ day, now }: { day: FeelingDay; now: number }) {
  return (
    <Section title="Yesterday · still open">
      <DayPicture day={day} now={now} />
      <div className={styles.rows}>
        {day.levels.length > 0 && (
          <LinkRow
            to={drawPath(day.date)}
            icon={<PenLine size={18} aria-hidden="true" />}
            name="Draw yesterday"
            detail="Open until tonight"
          />
        )}
        <ChatPromptLink text="Yesterday, I felt " className={styles.row}>
          <RowWords
            icon={<MessageCircle size={18} aria-hidden="true" />}
            name="Or tell Ostrel how it went"
            detail="A sentence is enough"
          />
          <ChevronRight size={16} aria-hidden="true" />
        </ChatPromptLink>
      </div>
      <p className={styles.quiet}>
        Doing neither is fine. The day keeps its{' '}
        {day.moments.length === 1 ? 'one moment' : 'moments'}.
      </p>
    </Section>
  );
}
