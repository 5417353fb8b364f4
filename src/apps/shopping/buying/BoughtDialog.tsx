/*
 * Records a purchase or edits an earlier one with the same form. The draft holds the fields as the
 * user typed them, and purchaseBody turns it into what is saved, or into undefined while something
 * is invalid. On submit, the body of the starting values goes along with the new one. For a new
 * purchase, a menu can fill in the fields from one of the thing's options.
 */
import { ChevronDown, CreditCard } from 'lucide-react';
import { useState } from 'react';
import { useWalletAccounts } from '#/apps/wallet/shared/client.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { Menu, MenuItem } from '#/ui/kit/Menu.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useSavePurchase } from '../client.ts';
import look from '../look.module.css';
import { amountHint, countHint, currencySign, parseCount } from '../prices.ts';
import { isRuledOut, type ShoppingPurchase, type ShoppingThing, shownOption } from '../records.ts';
import styles from './BoughtDialog.module.css';
import { DayButton } from './DayButton.tsx';
import { fieldsOfOption, purchaseBody, startPurchase } from './purchaseDraft.ts';

interface BoughtDialogProps {
  thing: ShoppingThing;
  /** The purchase to edit. If omitted, a new one is recorded. */
  purchase?: ShoppingPurchase;
  onClose: () => void;
}

const control = classes(forms.textControl, styles.control);

export function BoughtDialog({ thing, purchase, onClose }: BoughtDialogProps) {
  // A new purchase is about the option that was picked when its form opened.
  const [opened] = useState(thing);
  // An edit starts from the purchase and the thing as they are now. A new purchase uses the thing
  // as first seen, both for its values and for the key under which the draft is kept. With the
  // live thing, picking another option meanwhile would change that key under a half-filled form.
  const form = useForm(
    startPurchase(purchase ? thing : opened, purchase),
    purchase ? {} : { keptAs: `bought ${thing.uuid} ${shownOption(opened)?.uuid}` },
  );
  const { draft, from, change } = form;
  // Gets the purchase too, which is undefined for a new one, and the form that the draft belongs
  // to.
  const save = useSavePurchase(thing, purchase, { form });
  const accounts = useWalletAccounts().data;
  // Undefined blocks the submit button. The starting values below go through the same function, so
  // that the two bodies can be compared field by field. If the form offers 12.50 for a purchase
  // without a price, the old body says null and the new one 12.50, so accepting the offer counts
  // as a change.
  const body = purchaseBody(draft);
  // Where no price is recorded, the form offers that of the option.
  const before = { ...purchaseBody(from), ...(!purchase?.paid && { paid: null }) };
  // The hint waits until something is entered under What, then names the count first if that can't
  // be parsed, and otherwise the amount. The menu is left out for an edit; it skips options that
  // are ruled out and disables those without a saved id. The Paid box is as wide as its text, with
  // at least one character: 5ch for "12.50", 1ch when empty. An empty day is ignored, so the draft
  // keeps its last one.
  return (
    <FormDialog
      open
      sheet
      title="Bought"
      submitLabel="Bought"
      canSubmit={body !== undefined}
      hint={draft.what.trim() && (parseCount(draft.quantity) ? amountHint : countHint)}
      saving={save}
      failed="Could not save."
      onSubmit={() => body && save.mutate({ from: before, to: body }, onClose)}
      onClose={onClose}
    >
      <div className={styles.what}>
        <FormField label="What">
          <TextInput
            required
            maxLength={255}
            value={draft.what}
            onChange={(what) => change({ what })}
          />
        </FormField>
        {!purchase && (
          <Menu
            align="end"
            trigger={
              <IconButton label="Choose what you bought">
                <ChevronDown size={18} aria-hidden="true" />
              </IconButton>
            }
          >
            <MenuItem onSelect={() => change(fieldsOfOption())}>Something else</MenuItem>
            {thing.options
              .filter((option) => !isRuledOut(option))
              .map((option) => (
                <MenuItem
                  key={option.uuid}
                  disabled={isUnsaved(option.uuid)}
                  onSelect={() => change(fieldsOfOption(option))}
                >
                  {option.name}
                </MenuItem>
              ))}
          </Menu>
        )}
      </div>
      <div className={styles.fields}>
        <FormField label="How many">
          <NumberInput
            whole
            required
            value={draft.quantity}
            onChange={(quantity) => change({ quantity })}
          />
        </FormField>
        <label className={forms.fieldBox}>
          Paid
          <span className={classes(control, styles.paid)}>
            {currencySign(draft.currency)}
            <input
              inputMode="decimal"
              autoComplete="off"
              style={{ width: `${Math.max(1, draft.paid.length)}ch` }}
              value={draft.paid}
              onChange={(event) => change({ paid: event.target.value })}
            />
          </span>
        </label>
        <FormField label="Where" wide>
          <TextInput maxLength={100} value={draft.shop} onChange={(shop) => change({ shop })} />
        </FormField>
        <div className={forms.fieldBox}>
          When
          <DayButton
            label="When"
            required
            className={control}
            day={draft.on}
            onChange={(on) => on && change({ on })}
          />
        </div>
        <div className={forms.fieldBox}>
          From
          <AccountMenu
            accounts={accounts}
            accountId={draft.account_id}
            knownAs={purchase?.account_name}
            onChange={(account_id) => change({ account_id })}
          />
        </div>
      </div>
    </FormDialog>
  );
}

interface AccountMenuProps {
  accounts: ReturnType<typeof useWalletAccounts>['data'];
  /**
   * Null means that no account is chosen.
   */
  accountId: number | null;
  /** The account's name, for when Wallet doesn't provide it. */
  knownAs: string | undefined;
  onChange: (accountId: number | null) => void;
}

/**
 * The accounts may be undefined, for example while they load. The menu then offers just "No
 * account", and the button can still show the name that the purchase brought along.
 */
function AccountMenu({ accounts = [], accountId, knownAs, onChange }: AccountMenuProps) {
  // The list comes first, so a newly chosen account shows its own name and not the one recorded
  // with the purchase.
  const chosen = accounts.find(({ id }) => id === accountId)?.name ?? knownAs;
  // The check for null is needed because knownAs stays the same while the user edits. With "Cash"
  // recorded, an id that isn't in the list shows "Cash", but after choosing no account the button
  // has to say "No account".
  const name = (accountId !== null && chosen) || 'No account';
  return (
    <Menu
      align="start"
      trigger={
        <button type="button" className={control} aria-label={`From: ${name}`}>
          <CreditCard size={16} aria-hidden="true" />
          <span className={look.oneLine}>{name}</span>
        </button>
      }
    >
      <MenuItem onSelect={() => onChange(null)}>No account</MenuItem>
      {accounts.map((account) => (
        <MenuItem key={account.id} onSelect={() => onChange(account.id)}>
          {account.name}
        </MenuItem>
      ))}
    </Menu>
  );
}
