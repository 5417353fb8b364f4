/*
 * Lists the things that have a waiting question, each as a button with a question and a line of
 * detail, and opens the dialog for the one that is pressed. The thing goes into local state, and
 * the dialog closes by clearing it. The texts are made from the thing and the present time, so the
 * days since a pick keep up with useNow.
 */
import { ChevronRight } from 'lucide-react';
import { useState } from 'react';
import { useNow } from '#/ui/dates/useNow.ts';
import { classes } from '#/ui/kit/classes.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';
import { OverPage } from '#/ui/page/OverPage.tsx';
import look from '../look.module.css';
import { formatPrice } from '../prices.ts';
import { isBeingBought, pickedOption, type ShoppingThing, shortDate } from '../records.ts';
import styles from './WaitingQuestions.module.css';

// Loaded separately, so that Home doesn't wait for dialogs and menus.
const QuestionDialog = lazyScreen(
  async () => (await import('./QuestionDialog.tsx')).QuestionDialog,
);

/** The server's questions about things that seem stuck. A dialog stays open when its question's row goes. */
export function WaitingQuestions({
  things,
  compact,
}: {
  things: ShoppingThing[];
  compact?: boolean;
}) {
  // Holds the thing itself and not its uuid, so the dialog needs no row to look it up in after the
  // list has changed.
  const [asked, setAsked] = useState<ShoppingThing>();
  const now = useNow();
  // Gives 1 for 'still' and 0 for other questions, so that subtracting puts the 'still' ones last.
  // Equal ones keep the order of things, since the sort is stable, and filter has made a new
  // array, so the prop isn't reordered.
  const isStill = (thing: ShoppingThing) => Number(thing.waiting_question === 'still');
  const waiting = things
    .filter((thing) => thing.waiting_question)
    .sort((one, other) => isStill(one) - isStill(other));
  return (
    <>
      {waiting.length > 0 && (
        <ul className={classes(styles.questions, compact && styles.compact)} aria-label="Questions">
          {waiting.map((thing) => {
            const [question, detail] = questionTexts(thing, now);
            return (
              <li key={thing.uuid}>
                <button
                  type="button"
                  className={look.row}
                  inert={isBeingBought(thing)}
                  onClick={() => setAsked(thing)}
                >
                  <span className={look.texts}>
                    <strong>{question}</strong>
                    <span className={classes(look.muted, styles.detail)}>{detail}</span>
                  </span>
                  <ChevronRight size={18} className={styles.chevron} aria-hidden="true" />
                </button>
              </li>
            );
          })}
        </ul>
      )}
      {asked && (
        <OverPage onClose={() => setAsked(undefined)}>
          <QuestionDialog thing={asked} onClose={() => setAsked(undefined)} />
        </OverPage>
      )}
    </>
  );
}

/**
 * In milliseconds: 24 × 60 × 60 × 1000.
 */
const dayLength = 86_400_000;

/**
 * Any question but 'bought' gets the "still want it?" texts. An amount or price that is missing
 * makes its part of the detail falsy, and dotted gets that instead of a text.
 */
function questionTexts(thing: ShoppingThing, now: number): [question: string, detail: string] {
  const { title, amount } = thing;
  if (thing.waiting_question !== 'bought') {
    const since = `Nothing since ${shortDate(thing.updated_at)}`;
    return [`${title}, still want it?`, dotted(since, amount && `up to ${formatPrice(amount)}`)];
  }
  const picked = pickedOption(thing);
  // Whole days are counted, so two and a half days give 2. A device clock behind the stage's time
  // would give a negative number, which becomes 0.
  const days = Math.max(0, Math.floor((now - Date.parse(thing.stage_since)) / dayLength));
  return [
    `Did you buy the ${picked?.name ?? title}?`,
    dotted(`Picked ${days} days ago`, picked?.price && formatPrice(picked.price)),
  ];
}
