/*
 * Lists a thing's purchases and, below them, what can be done after the last one: note how it is,
 * set the day to send it back, look at the other options or buy it again. The note goes through a
 * form of its own, the day is saved as soon as it changes, and one SaveFailure covers these saves
 * and buying again.
 */
import { Repeat } from 'lucide-react';
import { Link, useNavigate } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useBuyAgain, useSavePurchase } from '../client.ts';
import { Fold } from '../Fold.tsx';
import look from '../look.module.css';
import { OptionCard } from '../options/OptionCard.tsx';
import {
  type ShoppingPurchase,
  type ShoppingThing,
  shoppingMonthName,
  thingPath,
} from '../records.ts';
import { DayButton } from './DayButton.tsx';
import { PurchaseRow } from './PurchaseRow.tsx';
import styles from './ThingPurchases.module.css';

/** The page content for a thing that was bought, and what is seen of that while it is on its way. */
export function ThingPurchases({ thing }: { thing: ShoppingThing }) {
  // The part below the list is about the last purchase alone. It waits until that purchase is
  // saved, since its requests have the purchase's id in their paths. The key by uuid mounts it
  // anew for another purchase, so a half typed note can't move from one to the next.
  const last = thing.purchases.at(-1);
  if (!last) return null;
  return (
    <>
      <ul className={look.list} aria-label="Purchases">
        {thing.purchases.map((purchase) => (
          <li key={purchase.uuid}>
            <PurchaseRow thing={thing} purchase={purchase} editable showNote={false} />
          </li>
        ))}
      </ul>
      {!isUnsaved(last.uuid) && <AfterBuying key={last.uuid} thing={thing} purchase={last} />}
    </>
  );
}

function AfterBuying({ thing, purchase }: { thing: ShoppingThing; purchase: ShoppingPurchase }) {
  const navigate = useNavigate();
  // A missing note is '' in the draft, because the text field needs a string.
  const form = useForm({ note: purchase.note ?? '' });
  const { note } = form.draft;
  // Two savers for the same purchase: only the note's is tied to the form, so saving a day leaves
  // a typed note alone.
  const saveNote = useSavePurchase(thing, purchase, { form });
  const saveDay = useSavePurchase(thing, purchase);
  const { send_back_until } = purchase;
  const again = useBuyAgain(thing, purchase.uuid);
  // Options that no purchase refers to. With options A, B and C and purchases of B and of
  // something without an option, A and C remain, since a null option_id matches no uuid.
  const others = thing.options.filter(
    ({ uuid }) => !thing.purchases.some(({ option_id }) => option_id === uuid),
  );

  return (
    <>
      <section className={look.stack}>
        <h2 className={look.heading}>How are they?</h2>
        {purchase.note && note === purchase.note ? (
          <p className={styles.note}>“{purchase.note}”</p>
        ) : (
          <form
            className={styles.noteForm}
            onSubmit={(event) => {
              // Without this, the browser would submit the form itself and load the page again.
              event.preventDefault();
              // The from side is the note that the draft started with, and its '' is turned back
              // into null, undoing what useForm was given for a missing note.
              saveNote.mutate({
                from: { note: form.from.note || null },
                to: { note: note.trim() },
              });
            }}
          >
            <TextInput
              aria-label="How are they?"
              maxLength={2000}
              value={note}
              onChange={(typed) => form.change({ note: typed })}
            />
            <Button type="submit" size="sm" loading={saveNote}>
              Save
            </Button>
          </form>
        )}
      </section>
      <dl className={look.pairs}>
        <dt>Send back until</dt>
        <dd className={styles.dayPlace}>
          <DayButton
            label="Send back until"
            className={styles.day}
            day={send_back_until}
            onChange={(day) =>
              saveDay.mutate({ from: { send_back_until }, to: { send_back_until: day || null } })
            }
          />
        </dd>
        {purchase.expense_id != null && (
          <>
            <dt>In Wallet</dt>
            <dd>
              <Link className={look.link} to={`/wallet#transaction-${purchase.expense_id}`}>
                {shoppingMonthName(purchase.on)} →
              </Link>
            </dd>
          </>
        )}
      </dl>
      {others.length > 0 && (
        <Fold label="Also looked at" count={others.length}>
          {others.map((option) => (
            <OptionCard key={option.uuid} thing={thing} option={option} />
          ))}
        </Fold>
      )}
      <SaveFailure saving={[saveNote, saveDay, again]}>Could not save.</SaveFailure>
      <div>
        <Button
          variant="ghost"
          busy={again.isPending}
          onClick={() => again.mutateAndOpen(undefined, ({ uuid }) => navigate(thingPath(uuid)))}
        >
          <Repeat size={16} aria-hidden="true" />
          Buy again
        </Button>
      </div>
    </>
  );
}
