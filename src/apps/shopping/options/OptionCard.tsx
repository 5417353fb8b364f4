/*
 * Shows one option of a thing as a card and lets the user judge it. Picking and marking as a
 * favourite are sent at once from the menu, while ruling out, by menu or by swipe, first asks for
 * a reason in a dialog. All of these share one mutation, so its failure is cleared before the next
 * attempt and is shown either below the card or in the dialog, whichever applies. The facts on the
 * card are rendered separately and also describe the button to screen readers.
 */
import { Ban, Check, ExternalLink, Heart } from 'lucide-react';
import { useId, useState } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { isOutsideLink } from '#/platform/addresses.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { isUnsaved } from '#/platform/randomId.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useSwipeLeft } from '#/ui/gestures/useSwipeLeft.ts';
import { classes } from '#/ui/kit/classes.ts';
import { MenuItem } from '#/ui/kit/Menu.tsx';
import { RowMenu } from '#/ui/kit/RowMenu.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { Failure } from '#/ui/page/Failure.tsx';
import { useJudgeOption, type Verdict } from '../client.ts';
import look from '../look.module.css';
import { priceSourceLabel } from '../prices.ts';
import {
  isRuledOut,
  type ShoppingOption,
  type ShoppingThing,
  shortDate,
  yourLink,
} from '../records.ts';
import { ThingPicture } from '../ThingPicture.tsx';
import { withoutLength } from './comparing.ts';
import styles from './OptionCard.module.css';
import { OptionFitMarks } from './OptionFitMarks.tsx';
import { OptionPrice } from './OptionPrice.tsx';

interface OptionCardProps {
  thing: ShoppingThing;
  option: ShoppingOption;
  /**
   * Disables the whole card, so that its menu can't be opened either.
   */
  disabled?: boolean;
  /** A short, vertical version for the head of the comparison table. */
  compare?: boolean;
}

/**
 * The strip is drawn with the same width that the swipe is given, so change both through this
 * constant.
 */
const stripWidth = 112;
const couldNotSave = 'Could not save.';

/** Pressing the card opens its menu; swiping it to the left rules it out. */
export function OptionCard({ thing, option, disabled = false, compare = false }: OptionCardProps) {
  const { navigation } = usePlatform();
  const judge = useJudgeOption(thing, option);
  // The button's label is only the option's name and replaces its contents for screen readers.
  // This id ties the price and the other facts to it as a description.
  const factsId = useId();
  // The element that the menu is placed at, which also tells whether the menu is open. Null closes
  // it.
  const [menuAt, setMenuAt] = useState<HTMLElement | null>(null);
  /** Null while the reason for ruling it out isn't being asked. */
  const [reason, setReason] = useState<string | null>(null);
  const { name, state, link } = option;
  // While the reason is being asked, this text appears in the dialog. Otherwise a fixed text with
  // a button to close it appears below the card.
  const failure = useFailureText(judge, couldNotSave);
  // An option that is ruled out or bought can't be judged any more, neither from the menu nor by
  // swiping. Its menu still opens, so that the link to the shop can be reached.
  const canAct = !disabled && state !== 'ruled_out' && state !== 'bought';

  // Takes the verdicts that need no further question. Favourite is a toggle: an option in the
  // state favourite sends false, and one in another state that can be judged sends true. Ruling
  // out is sent from the dialog instead, since the dialog has to be closed afterwards.
  const decide = (verdict: Verdict) => {
    // What was refused before is no longer wished.
    judge.reset();
    judge.mutate(verdict);
  };
  // Suggests the words of the first requirement that isn't met. If the lines are one that fits and
  // one not met with the words "Too wide", the field starts with "Too wide". Without such a line
  // it starts empty, which still opens the dialog, because only null means closed. A reason that
  // is blank when submitted is sent as null.
  const askWhyNot = () => {
    judge.reset();
    setReason(option.lines.find((line) => line.state === 'not_met')?.words ?? '');
  };
  // Swiping only opens the question, so nothing is ruled out by an accidental swipe alone. The
  // click handler checks wasSwipe first, since the click that ends a swipe would otherwise open
  // the menu.
  const swipe = useSwipeLeft(askWhyNot, canAct, stripWidth);

  // An option that isn't saved yet is inert, so it can't be pressed or focused until it has its
  // final id.
  return (
    <div className={look.stack} inert={isUnsaved(option.uuid)}>
      <div className={classes(styles.track, swipe.offset < 0 && styles.swiped)}>
        {swipe.offset < 0 && (
          <span className={styles.strip} style={{ width: stripWidth }} aria-hidden="true">
            <Ban size={16} />
            Rule out
          </span>
        )}
        <button
          type="button"
          {...swipe.handlers}
          style={swipe.style}
          className={classes(
            styles.card,
            compare && styles.upright,
            option.picked && styles.picked,
            isRuledOut(option) && styles.ruledOut,
          )}
          aria-label={name}
          aria-describedby={factsId}
          aria-current={option.picked || undefined}
          aria-haspopup="menu"
          aria-expanded={menuAt !== null}
          disabled={disabled}
          onClick={(event) => swipe.wasSwipe() || setMenuAt(event.currentTarget)}
        >
          <ThingPicture
            src={option.photo_url}
            name={name}
            icon={thing.icon}
            size={compare ? 'large' : 'row'}
          />
          <OptionFacts id={factsId} option={option} compare={compare} />
        </button>
      </div>
      <RowMenu label={name} row={menuAt} align="start" onClose={() => setMenuAt(null)}>
        <MenuItem icon={<Check size={16} />} disabled={!canAct} onSelect={() => decide('pick')}>
          This one
        </MenuItem>
        <MenuItem
          icon={<Heart size={16} />}
          disabled={!canAct}
          onSelect={() => decide({ favourite: state !== 'favourite' })}
        >
          Favourite
        </MenuItem>
        <MenuItem icon={<Ban size={16} />} disabled={!canAct} onSelect={askWhyNot}>
          Rule out
        </MenuItem>
        {link && isOutsideLink(link) && (
          <MenuItem
            icon={<ExternalLink size={16} />}
            onSelect={() => navigation.openExternal(link)}
          >
            Open at the shop
          </MenuItem>
        )}
      </RowMenu>
      {reason === null ? (
        failure && <Failure action={{ label: 'Close', run: judge.reset }}>{couldNotSave}</Failure>
      ) : (
        <FormDialog
          open
          sheet
          title="Why not?"
          submitLabel="Rule out"
          canSubmit={!disabled}
          pending={judge}
          error={failure}
          onCancel={judge.reset}
          onSubmit={() => judge.mutate({ reason: reason.trim() || null }, () => setReason(null))}
          onClose={() => setReason(null)}
        >
          <FormField label="Reason">
            <TextInput maxLength={2000} value={reason} onChange={setReason} />
          </FormField>
        </FormDialog>
      )}
    </div>
  );
}

/**
 * The comparison leaves out the description and the fit marks, and moves the source below the
 * price. It also shortens the name, so "Cable, 2.5 m" becomes "Cable". The reason for ruling out
 * is shown in both versions.
 */
function OptionFacts({
  id,
  option,
  compare,
}: {
  id: string;
  option: ShoppingOption;
  compare: boolean;
}) {
  const { name, description, ruled_out_reason, price_read_at, created_at, shop } = option;
  // This description is a fixed text that marks a link added by the user. It is therefore not
  // shown as a description, but turned into a source line with the date of the price, or of the
  // adding if no price was read.
  const isYours = description === yourLink;
  return (
    <span id={id} className={styles.facts}>
      <span className={look.texts}>
        <strong className={styles.name}>{compare ? withoutLength(name) : name}</strong>
        {!compare && (
          <>
            {description && !isYours && <span>{description}</span>}
            <span className={styles.source}>
              {isYours
                ? dotted(`Your link, ${shortDate(price_read_at ?? created_at)}`, shop)
                : priceSourceLabel(option)}
            </span>
            <OptionFitMarks option={option} />
          </>
        )}
        {isRuledOut(option) && ruled_out_reason && (
          <span className={look.muted}>{ruled_out_reason}</span>
        )}
      </span>
      <span className={classes(look.end, styles.price)}>
        <OptionPrice option={option} />
        {option.state === 'favourite' && (
          <Heart size={16} className={styles.favourite} role="img" aria-label="Favourite" />
        )}
      </span>
      {compare && <span className={styles.source}>{priceSourceLabel(option)}</span>}
    </span>
  );
}
