/*
 * Shows when an issue takes place, with its state badge, and below that its reminders and repeat
 * rule as buttons labelled with their current values. Nothing is edited in the section itself:
 * each button mounts a dialog, which gets the issue and a callback that unmounts it again. The
 * date dialog has two sources of openness, local state and the page address, while the other two
 * share a single state further down.
 */
import { Bell, CalendarDays, Repeat } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { useAddressDialog } from '#/ui/dialogs/useAddressDialog.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { IssueStateBadge } from '../calendar/DatedEntryRow.tsx';
import { Folded } from '../Folded.tsx';
import look from '../issues.module.css';
import type { Issue, ShownIssue } from '../records.ts';
import { dateText } from './dateText.ts';
import { MoveDateDialog } from './MoveDateDialog.tsx';
import { RemindersDialog } from './RemindersDialog.tsx';
import { RepeatDialog } from './RepeatDialog.tsx';
import { reminderSummary, repeatText } from './reminders.ts';
import styles from './when.module.css';

interface WhenSectionProps {
  issue: ShownIssue;
  /**
   * Gives the card layout with a large date, no "When" heading, and reminders in plain view
   * instead of folded away. The date dialog is told about it too.
   */
  appointment?: boolean;
  /** Shown between the date and the reminders. */
  children?: ReactNode;
}

export function WhenSection({ issue, appointment = false, children }: WhenSectionProps) {
  const [isMoving, setIsMoving] = useState(false);
  // The phone's reminders link here with "?move=1".
  const addressed = useAddressDialog(['move']);
  // Either the button or the address can hold the dialog open, so both are cleared. Resetting only
  // the local state would leave a dialog opened by "?move=1" on screen.
  const stopMoving = () => {
    setIsMoving(false);
    if (addressed.shown) addressed.close();
  };
  return (
    <section
      className={classes(look.stack, appointment ? look.card : styles.tight)}
      aria-label="When"
    >
      <div className={look.head}>
        <CalendarDays className={styles.icon} size={18} strokeWidth={1.75} aria-hidden="true" />
        {!appointment && <h2 className={styles.heading}>When</h2>}
        <strong className={classes(styles.date, appointment && styles.large)}>
          {dateText(issue) || 'To book'}
        </strong>
        <Button variant="ghost" size="sm" onClick={() => setIsMoving(true)}>
          {appointment ? 'Move' : 'Change date'}
        </Button>
        <span className={styles.state}>
          <IssueStateBadge entry={issue} />
        </span>
      </div>
      {children}
      {appointment ? (
        <RemindersAndRepeat issue={issue} />
      ) : (
        <Folded label="Reminders and repeat">
          <RemindersAndRepeat issue={issue} />
        </Folded>
      )}
      {(isMoving || addressed.shown?.value === '1') && (
        <MoveDateDialog issue={issue} appointment={appointment} onClose={stopMoving} />
      )}
    </section>
  );
}

function RemindersAndRepeat({ issue }: { issue: Issue }) {
  // One value for both dialogs, so at most one of them is open; undefined means neither.
  const [open, setOpen] = useState<'reminders' | 'repeat'>();
  const close = () => setOpen(undefined);
  // One line per reminder. With no reminders the joined text is empty, which is what brings up
  // "Add a reminder".
  const lines = issue.reminders.map((reminder) => reminderSummary(reminder, issue.timezone));
  return (
    <div className={styles.summaries}>
      <button type="button" onClick={() => setOpen('reminders')}>
        <Bell className={styles.icon} size={16} strokeWidth={1.75} aria-hidden="true" />
        {lines.join('\n') || 'Add a reminder'}
      </button>
      <button type="button" onClick={() => setOpen('repeat')}>
        <Repeat className={styles.icon} size={16} strokeWidth={1.75} aria-hidden="true" />
        {repeatText(issue.repeat)}
      </button>
      {open === 'reminders' && <RemindersDialog issue={issue} onClose={close} />}
      {open === 'repeat' && <RepeatDialog issue={issue} onClose={close} />}
    </div>
  );
}
