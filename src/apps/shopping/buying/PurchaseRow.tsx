/*
 * Draws one purchase as a row: picture, text, shop, account, price and note. A known price is a
 * button that works only with editable, while a purchase without a price offers "Add price"
 * whatever editable says. Both set the same local state, which mounts BoughtDialog for this
 * purchase until it closes.
 */
import { ThumbsUp } from 'lucide-react';
import { useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { dotted } from '#/ui/kit/texts.ts';
import look from '../look.module.css';
import { formatPriceCents, formatPriceEach } from '../prices.ts';
import { purchaseText, type ShoppingPurchase, type ShoppingThing, shortDate } from '../records.ts';
import { ThingPicture } from '../ThingPicture.tsx';
import { BoughtDialog } from './BoughtDialog.tsx';
import styles from './PurchaseRow.module.css';

interface PurchaseRowProps {
  thing: ShoppingThing;
  purchase: ShoppingPurchase;
  disabled?: boolean;
  /**
   * Lets the price button open the dialog, and takes the day out of the muted line, where dotted
   * gets false in its place.
   */
  editable?: boolean;
  showNote?: boolean;
}

export function PurchaseRow({
  thing,
  purchase,
  disabled = false,
  editable = false,
  showNote = true,
}: PurchaseRowProps) {
  const [isEditing, setEditing] = useState(false);
  const { what, option_id, shop, account_name, on, note, paid } = purchase;
  // A missing quantity counts as one, so the price for each stays hidden: it needs at least two.
  const quantity = purchase.quantity ?? 1;
  // The purchase holds just the option's id, so the photo is looked up in the thing. With a null
  // id or an option that is gone, the picture gets no src, only the name and the thing's icon.
  const option = thing.options.find(({ uuid }) => uuid === option_id);
  return (
    <div className={styles.purchase} inert={isUnsaved(purchase.uuid)}>
      <ThingPicture src={option?.photo_url} name={what} icon={thing.icon} />
      <span className={look.texts}>
        <strong>{purchaseText(purchase)}</strong>
        <span className={look.muted}>{dotted(shop, account_name, !editable && shortDate(on))}</span>
      </span>
      {paid ? (
        <span className={look.end}>
          <button
            type="button"
            className={styles.paid}
            disabled={disabled || !editable}
            aria-label={editable ? 'Edit purchase' : undefined}
            onClick={() => setEditing(true)}
          >
            {formatPriceCents(paid)}
          </button>
          {quantity > 1 && <small>{formatPriceEach(paid, quantity)} each</small>}
        </span>
      ) : (
        <Button variant="link" size="sm" disabled={disabled} onClick={() => setEditing(true)}>
          Add price
        </Button>
      )}
      {showNote && note && (
        <p className={classes(look.muted, styles.note)}>
          <ThumbsUp size={14} className={look.liked} aria-hidden="true" /> “{note}”
        </p>
      )}
      {isEditing && (
        <BoughtDialog thing={thing} purchase={purchase} onClose={() => setEditing(false)} />
      )}
    </div>
  );
}
