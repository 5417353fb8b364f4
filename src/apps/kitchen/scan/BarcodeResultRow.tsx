/*
 * Shows one barcode read from a photo and, when it belongs to a catalogue product, a form that
 * adds that product to stock. A null `product_id` decides between the hint to extend the catalogue
 * and the form. The match's default quantity fills the form at first, and the draft is then parsed
 * and sent through `useAddScannedStock`. The result of that save drives the button, the success
 * notice and the failure text.
 */
import type { FormEvent } from 'react';
import { Link } from 'react-router';
import { localNoon } from '#/ui/dates/dates.ts';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { parsePositiveNumber } from '../amounts.ts';
import { AmountAndUnit, PlaceSelect } from '../fields.tsx';
import { type GroceryQuantity, type StoragePlace, toGroceryUnit } from '../records.ts';
import { useAddScannedStock } from './client.ts';
import type { BarcodeMatch } from './records.ts';
import styles from './scan.module.css';

export function BarcodeResultRow({ match }: { match: BarcodeMatch }) {
  // The id and the name are tested apart: the id picks badge and content, the name only the title.
  const { barcode, name, product_id: productId } = match;
  return (
    <li className={rows.sectionRow}>
      <div className={rows.sectionRowMain}>
        <span className={rows.sectionRowTitle}>{name ?? 'Not in your catalog'}</span>
        <span className={classes(rows.sectionRowMeta, styles.asRead)}>{barcode}</span>
      </div>
      <Badge size="sm" variant={productId === null ? 'muted' : 'success'}>
        {productId === null ? 'No match' : 'Matched'}
      </Badge>
      <div className={styles.below}>
        {productId === null ? (
          <Text size="sm" color="subtle">
            Add a product with this barcode in the{' '}
            <Link to="/grocery/catalog?tab=products">catalog</Link>, then scan it again.
          </Text>
        ) : (
          <BarcodeStockForm productId={productId} name={name} pack={match.default_quantity} />
        )}
      </div>
    </li>
  );
}

function BarcodeStockForm({
  productId,
  name,
  pack,
}: {
  productId: string;
  name: string | null;
  pack: GroceryQuantity | null;
}) {
  // A pack of 500 g starts the form at "500" and g, and no pack at all starts it at "1" and piece.
  // A pack with a unit but a null amount keeps its unit and starts at "1".
  const start = {
    amount: String(pack?.amount ?? 1),
    unit: toGroceryUnit(pack?.unit ?? 'piece'),
    location: 'fridge' as StoragePlace,
    useBy: '',
  };
  // `nextKeeps` names all four fields of `start`, so whoever adds a field has to decide whether it
  // belongs here too.
  const form = useForm(start, {
    staysOpen: true,
    nextKeeps: ['amount', 'unit', 'location', 'useBy'],
  });
  const { draft, change } = form;
  const adding = useAddScannedStock({ form, ifFailed: `Could not add ${name} to stock.` });
  // The draft holds the amount as typed text. Null means that it is no usable number, which
  // disables the button.
  const amount = parsePositiveNumber(draft.amount);

  const submit = (event: FormEvent) => {
    event.preventDefault();
    // Besides stopping the save, this narrows `amount` to a number, which the quantity below
    // needs.
    if (amount === null) return;
    // An empty date is sent as null. Noon keeps the chosen day in the ISO text for most time
    // zones, whereas midnight at UTC+2 would become 22:00 of the day before.
    adding.mutate({
      product_id: productId,
      quantity: { amount, unit: draft.unit },
      location: draft.location,
      expires_at: draft.useBy ? localNoon(draft.useBy).toISOString() : null,
    });
  };

  // The button's key changes whenever `isSuccess` flips, so React then mounts a new button and
  // drops the old one's state.
  return (
    <form className={forms.formStack} onSubmit={submit}>
      <div className={styles.fields}>
        <div className={styles.double}>
          <AmountAndUnit amount={draft.amount} unit={draft.unit} onChange={change} />
        </div>
        <FormField label="Kept in">
          <PlaceSelect value={draft.location} onChange={(location) => change({ location })} />
        </FormField>
        <FormField label="Use by" hint="Optional">
          <DateInput value={draft.useBy} onChange={(useBy) => change({ useBy })} />
        </FormField>
      </div>
      <div>
        <Button
          key={String(adding.isSuccess)}
          type="submit"
          disabled={amount === null}
          loading={adding}
        >
          Add to stock
        </Button>
      </div>
      {adding.isSuccess && (
        <Notice tone="success">
          Added to stock. <Link to="/grocery/inventory">See stock</Link>
        </Notice>
      )}
      <SaveFailure saving={adding}>Could not add this product to stock.</SaveFailure>
    </form>
  );
}
