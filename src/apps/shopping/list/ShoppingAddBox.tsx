/*
 * Takes a link or a few words and makes a new thing of them, then opens its page. The typed text
 * is read again on each render to guess the kind of thing, and the suggestions show that guess.
 * Submitting the form or pressing the first suggestion accepts it, and the second suggestion takes
 * the opposite kind. They all go through add, and a failed save shows below.
 */
import { ArrowRight, Plus } from 'lucide-react';
import { useNavigate } from 'react-router';
import { parseHttpUrl } from '#/platform/addresses.ts';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useCreateThing } from '../client.ts';
import look from '../look.module.css';
import { type ThingKind, thingKindLabel, thingPath } from '../records.ts';
import { ThingPicture } from '../ThingPicture.tsx';
import { guessThingKind, newThing } from './adding.ts';
import styles from './ShoppingAddBox.module.css';

/**
 * Both the placeholder and the accessible name, since a placeholder disappears once something is
 * typed.
 */
const invitation = 'Paste a link, or say what you need';

export function ShoppingAddBox() {
  const navigate = useNavigate();
  const form = useForm({ typed: '' }, { keptAs: 'new thing to buy', staysOpen: true });
  // Its page opens before the list changes under the user's hands.
  const create = useCreateThing({ form, waitsForReads: false });
  const { typed } = form.draft;
  // Everything below goes by the trimmed text, so spaces alone bring up neither the Add button nor
  // suggestions, while the field keeps what was typed.
  const text = typed.trim();
  // A link shows just its host name in the first suggestion and gets no second one: for it, the
  // guess is the only choice offered.
  const link = parseHttpUrl(text);
  const guess = guessThingKind(text);

  // The kind is a parameter because the second suggestion passes the other one: 'need' if the
  // guess is 'item', and 'item' if not.
  const add = (kind: ThingKind) => {
    // Nothing is sent if newThing makes no thing of the text. The form can be submitted with Enter
    // even while the Add button is hidden.
    const thing = newThing(text, kind);
    // The page's path needs the uuid of the new thing, so navigating is left to the callback that
    // receives it.
    if (thing) create.mutateAndOpen(thing, ({ uuid }) => navigate(thingPath(uuid)));
  };

  return (
    <div className={look.stack}>
      <form
        className={styles.box}
        onSubmit={(event) => {
          // Keeps the browser from submitting the form itself, which would reload the page and
          // drop the save.
          event.preventDefault();
          add(guess);
        }}
      >
        <Plus size={18} aria-hidden="true" />
        <input
          aria-label={invitation}
          placeholder={invitation}
          maxLength={2083}
          autoComplete="off"
          value={typed}
          onChange={(event) => form.change({ typed: event.target.value })}
        />
        <CancelButton form={form} size="sm" />
        {text && (
          <IconButton type="submit" label="Add">
            <ArrowRight size={18} aria-hidden="true" />
          </IconButton>
        )}
      </form>
      {text && (
        <ul className={classes(look.list, styles.suggestions)} aria-label="Suggestions">
          <li>
            <button type="button" className={look.row} onClick={() => add(guess)}>
              <ThingPicture name="" />
              <span className={look.texts}>
                <strong className={look.oneLine}>{link?.hostname ?? text}</strong>
                <span className={look.muted}>{thingKindLabel(guess)}</span>
              </span>
            </button>
          </li>
          {!link && (
            <li>
              <button
                type="button"
                className={classes(look.row, styles.other)}
                onClick={() => add(guess === 'item' ? 'need' : 'item')}
              >
                <span className={look.texts}>
                  <strong className={look.oneLine}>{text}</strong>
                  <span className={look.muted}>
                    {guess === 'item' ? 'Any that fits · you say what matters' : 'Exactly this'}
                  </span>
                </span>
              </button>
            </li>
          )}
        </ul>
      )}
      <SaveFailure saving={create}>Could not save.</SaveFailure>
    </div>
  );
}
