/*
 * Shows a product's recorded prices under a form that adds another. The two halves share no state:
 * the form sends a new price to the same server path from which the list reads. The form is made
 * for entering several prices in a row, so saving doesn't close the dialog and the focus returns
 * to the price box.
 */
import { type FormEvent, useRef } from 'react';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { Dialog, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { formatEuro, parseTwoDecimals } from '../amounts.ts';
import { formatShortDay } from '../days.ts';
import styles from './catalog.module.css';
import { useProductPrices, useRecordProductPrice } from './client.ts';
import type { Product, ProductPrice } from './records.ts';

export function ProductPricesDialog({
  product,
  onClose,
}: {
  product: Product;
  /**
   * The dialog is always rendered as open, so the caller has to stop rendering it when this is
   * called.
   */
  onClose: () => void;
}) {
  return (
    <Dialog open onOpenChange={(wish) => !wish && onClose()}>
      <DialogContent
        title={`Prices for ${product.name}`}
        description="Record what it costs at each store. Cooking ideas and budgets use the latest price."
        className={forms.wideDialog}
      >
        <div className={forms.formStack}>
          <PriceForm productId={product.id} />
          <Loaded
            read={useProductPrices(product.id)}
            loading="Loading prices…"
            failed="Could not load the prices."
          >
            {(prices) => <Prices prices={prices} />}
          </Loaded>
        </div>
      </DialogContent>
    </Dialog>
  );
}

function PriceForm({ productId }: { productId: string }) {
  // The day starts as today. Store and day carry over to the next entry, so that after one receipt
  // line only the price has to be typed. The product's id is part of the `keptAs` text, which
  // keeps the entries of different products apart.
  const form = useForm(
    { store: '', price: '', day: toIsoDate() },
    { keptAs: `price of ${productId}`, staysOpen: true, nextKeeps: ['store', 'day'] },
  );
  const { draft, change } = form;
  const priceBox = useRef<HTMLInputElement>(null);
  const saving = useRecordProductPrice(productId, { form });
  // Trimmed before the check and the request, so a store name of spaces counts as missing.
  const store = draft.store.trim();
  // Null while the text is no valid price, which keeps the button disabled.
  const amount = parseTwoDecimals(draft.price);
  const isComplete = store !== '' && amount !== null && draft.day !== '';

  // Without `preventDefault` the browser would submit the form itself and load the page anew. The
  // check for completeness also tells TypeScript that `amount` isn't null in the call to `mutate`.
  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (!isComplete) return;
    // Unlike in the product form, no closing callback is passed.
    saving.mutate({ retailer_name: store, amount, recorded_at: draft.day });
    // The button is disabled until the next price is typed.
    priceBox.current?.focus();
  };

  return (
    <>
      <form className={styles.priceForm} onSubmit={submit}>
        <FormField label="Store">
          <TextInput
            placeholder="e.g. Lidl"
            value={draft.store}
            onChange={(store) => change({ store })}
          />
        </FormField>
        <FormField label="Price (€)">
          <NumberInput ref={priceBox} value={draft.price} onChange={(price) => change({ price })} />
        </FormField>
        <FormField label="Date">
          <DateInput value={draft.day} onChange={(day) => change({ day })} />
        </FormField>
        <div className={forms.formActions}>
          <CancelButton form={form} />
          <Button type="submit" disabled={!isComplete} loading={saving}>
            Save price
          </Button>
        </div>
      </form>
      <SaveFailure saving={saving}>Could not save the price.</SaveFailure>
    </>
  );
}

function Prices({ prices }: { prices: ProductPrice[] }) {
  if (!prices.length) return <p className={rows.sectionEmpty}>No prices recorded yet.</p>;
  // `toSorted` returns a copy, so the array that belongs to the query stays as it was. Dates
  // written as year, month, day sort correctly as text: for days ending in -09 and -10 of one
  // month the comparison puts -10 first. Prices of the same day keep the order in which they came.
  const newestFirst = prices.toSorted((one, other) =>
    other.recorded_at.localeCompare(one.recorded_at),
  );
  return (
    <ul className={styles.prices}>
      {newestFirst.map(({ id, retailer_name, recorded_at, amount }) => (
        <li key={id} className={rows.sectionRow}>
          <div className={rows.sectionRowMain}>
            <span className={rows.sectionRowTitle}>{retailer_name}</span>
            <span className={rows.sectionRowMeta}>{formatShortDay(recorded_at)}</span>
          </div>
          <span className={rows.sectionAmount}>{formatEuro(amount)}</span>
        </li>
      ))}
    </ul>
  );
}
