/*
 * Offers to continue or discard an unfinished reflection of a journal. The list of drafts comes
 * from the query cache, which storeReflection in client.ts updates too, so a reflection that was
 * started or kept elsewhere in the app appears or disappears here.
 */
import { MessagesSquare } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { addDays } from '#/ui/dates/dates.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useUnfinishedReflections } from '../client.ts';
import { longDayLabel } from '../days.ts';
import shared from '../journal.module.css';
import { reflectionPath } from '../paths.ts';
import { answerCount, type ReflectionSession } from '../records.ts';
import { useDiscardReflection } from './client.ts';
import { DiscardReflectionDialog } from './DiscardReflectionDialog.tsx';
import styles from './reflection.module.css';

export function UnfinishedReflection({ journal, today }: { journal: string; today: string }) {
  const drafts = useUnfinishedReflections(journal);
  // Only the first draft is offered. This is undefined both while the list is loading and when it
  // is empty; KeptRoom tells the two apart by whether there is data.
  const session = drafts.data?.[0];
  // The key gives a following draft its own state, so a dialog that was open for the previous one
  // doesn't carry over. A failed read is reported next to a draft that was read earlier, not in
  // its place.
  return (
    <>
      <KeptRoom name="unfinished reflection" isWaiting={!drafts.data}>
        {session && <Draft key={session.id} session={session} today={today} />}
      </KeptRoom>
      {drafts.isError && <ReadFailure>Could not check for unfinished reflections.</ReadFailure>}
    </>
  );
}

function Draft({ session, today }: { session: ReflectionSession; today: string }) {
  const [asksToDiscard, setAsksToDiscard] = useState(false);
  const discarding = useDiscardReflection(session);
  // Discarding asks for confirmation here even without an answer, unlike on the reflection's own
  // page. The count covers the user's replies and not the questions.
  return (
    <div className={styles.unfinished}>
      <MessagesSquare size={16} strokeWidth={1.75} aria-hidden="true" />
      <span className={shared.rest}>
        {dayWord(session.session_date, today)} <strong>{session.preset.name}</strong> is unfinished
        · <span className={styles.count}>{answerCount(session)} answers</span>
      </span>
      <span className={shared.row}>
        <Button asChild variant="ghost" size="sm">
          <Link to={reflectionPath(session.id)}>Continue</Link>
        </Button>
        <Button variant="ghost" size="sm" onClick={() => setAsksToDiscard(true)}>
          Discard
        </Button>
      </span>
      {asksToDiscard && (
        <DiscardReflectionDialog
          saving={discarding}
          // Needs no closing: the dialog disappears with its reflection.
          onConfirm={discarding.mutate}
          onClose={() => setAsksToDiscard(false)}
        />
      )}
    </div>
  );
}

/**
 * Days are compared as strings, so both have to be in the same format. Anything other than today
 * or the day before, including a later day, gets its long label with a possessive ending.
 */
function dayWord(day: string, today: string): string {
  if (day === today) return "Today's";
  return day === addDays(today, -1) ? "Yesterday's" : `${longDayLabel(day)}'s`;
}
