/*
 * Draws a receipt for correction, with the store and time of purchase above its lines and the
 * import button in a footer. The receipt belongs to the parent: edits go up as parts through
 * `onChange` and return as a new prop. The one state held here is whether an import was tried,
 * which turns on the error texts. A press of the button first shows the problems, and sends the
 * ticked lines only when none is left.
 */
import { useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useFailureText } from '#/api/failureView.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { localDateTimeToInstant } from '#/ui/dates/clock.ts';
import { DateTimeInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { reportHalfTyped } from '#/ui/kit/reportHalfTyped.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { bringOnView } from '#/ui/kit/whenDrawn.ts';
import { PinnedFooter } from '#/ui/page/PinnedFooter.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { formatEuro } from '../amounts.ts';
import { useIngredients, useProducts, useSortedIngredients } from '../catalog/client.ts';
import { EmptyCatalogText } from '../catalog/IngredientField.tsx';
import type { useImportReceipt } from './client.ts';
import { type LineChoices, ReceiptLineEditor } from './ReceiptLineEditor.tsx';
import {
  type Receipt,
  type ReceiptReviewLine,
  receiptLineProblem,
  receiptReviewTotal,
  toReceiptImportLine,
} from './records.ts';
import styles from './scan.module.css';

export interface ReceiptReviewProps {
  receipt: Receipt;
  /**
   * The save is the parent's, so it doesn't end with this component when the receipt is discarded.
   */
  importing: ReturnType<typeof useImportReceipt>;
  onChange: (part: Partial<Receipt>) => void;
  onDiscard: () => void;
}

/** Matches each line of a receipt to an ingredient, and imports all of them at once. */
export function ReceiptReview({ receipt, importing, onChange, onDiscard }: ReceiptReviewProps) {
  const { purchaseId, lines, store, boughtOn } = receipt;
  // Nothing here sets it back. The parent keys this component by purchase, so another receipt
  // starts without error texts.
  const [tried, setTried] = useState(false);
  const review = useRef<HTMLDivElement>(null);
  const failure = useFailureText(importing, 'The receipt could not be imported. Try again.');
  const { choices, isCatalogMissing, isCatalogEmpty } = useLineChoices();

  // Only ticked lines are counted and sent, but `receiptLineProblem` is asked about unticked ones
  // as well.
  const ticked = lines.filter((line) => line.included);
  const unready = lines.filter(receiptLineProblem);
  const purchasedAt = localDateTimeToInstant(boughtOn);
  // A store of nothing but spaces counts as missing, in line with the trimmed name that is sent.
  const storeError = tried && !store.trim() ? 'Name the store.' : undefined;
  const dateError = tried && !purchasedAt ? 'Enter when you bought it.' : undefined;
  // Only the first `shown` lines are drawn, and an error can be scrolled to only if its line is
  // among them. So after a try, `reach` is the index of the first line with a problem. It is -1
  // before a try and when no line has one.
  const { shown, end } = useGrowingList(lines.length, {
    reach: tried ? lines.findIndex(receiptLineProblem) : -1,
  });

  // A stable callback, so that typing re-renders only one line.
  const changeLine = useStableCallback((lineNumber: number, change: Partial<ReceiptReviewLine>) =>
    onChange({
      lines: lines.map((line) => (line.lineNumber === lineNumber ? { ...line, ...change } : line)),
    }),
  );

  const importReceipt = () => {
    // The error texts must be in the document before the query below looks for them. A plain
    // `setTried` would render only after this handler, so the first press would find no alert.
    flushSync(() => setTried(true));
    // These values come from the render in which the button was pressed. Setting `tried` changes
    // none of them, so they still hold after the flush.
    if (!store.trim() || !purchasedAt || unready.length) {
      // The button is always visible, but the problem may be far up the page.
      bringOnView(review.current?.querySelector('[role=alert]'));
      return;
    }
    // Comes after the other checks, so their errors are shown first. A true result ends the press
    // without sending.
    if (review.current && reportHalfTyped(review.current)) return;
    // The id was made when the photo was read, so pressing again after a failure sends the same
    // purchase and not a second one. The disabled button keeps `ticked` from being empty here.
    importing.mutate({
      purchase_id: purchaseId,
      retailer_name: store.trim(),
      purchased_at: purchasedAt,
      lines: ticked.map(toReceiptImportLine),
    });
  };

  return (
    <div ref={review} className={styles.panel}>
      <SectionCard
        title="Review receipt lines"
        label="Review receipt lines"
        action={
          <Button variant="ghost" size="sm" onClick={onDiscard}>
            Start over
          </Button>
        }
      >
        <Text size="sm" color="subtle">
          Untick lines that are not food, such as the shop name or totals. Saving adds the ticked
          lines to stock and records the receipt as a completed shopping trip.
        </Text>
        {isCatalogMissing && (
          <Notice tone="error">Could not load your catalog. Check your connection.</Notice>
        )}
        {isCatalogEmpty && (
          <Notice tone="info">
            <EmptyCatalogText />
          </Notice>
        )}
        <div className={forms.formRow}>
          <FormField label="Store" error={storeError}>
            <TextInput
              placeholder="e.g. Sklavenitis"
              error={Boolean(storeError)}
              value={store}
              onChange={(typed) => onChange({ store: typed })}
            />
          </FormField>
          <FormField label="Bought on" error={dateError}>
            <DateTimeInput
              error={Boolean(dateError)}
              value={boughtOn}
              onChange={(moment) => onChange({ boughtOn: moment })}
            />
          </FormField>
        </div>
        {lines.slice(0, shown).map((line) => (
          <ReceiptLineEditor
            key={line.lineNumber}
            line={line}
            choices={choices}
            showProblem={tried}
            onChange={changeLine}
          />
        ))}
        {end}
      </SectionCard>
      <PinnedFooter
        summary={`${plural(ticked.length, 'line')} to import · ${formatEuro(receiptReviewTotal(lines))}${tried ? attentionText(unready.length) : ''}`}
        failure={failure}
      >
        <Button disabled={!ticked.length} loading={importing} onClick={importReceipt}>
          Import reviewed receipt
        </Button>
      </PinnedFooter>
    </div>
  );
}

/**
 * Products that are not loaded leave just the "No product" entry, so lines can be edited
 * meanwhile.
 */
function useLineChoices() {
  const ingredients = useSortedIngredients();
  const { data: products, isLoadingError } = useProducts();
  // Memoized because every line editor gets this object and compares it by identity. The empty
  // values stand for "nothing chosen", which the editor tests as a falsy `ingredientId`. A product
  // "Oats" of brand "Mill" is labelled "Oats (Mill)", and one without a brand just "Oats".
  const choices = useMemo<LineChoices>(
    () => ({
      ingredients: [
        { value: '', label: 'Choose ingredient' },
        ...ingredients.map(({ id, name }) => ({ value: id, label: name })),
      ],
      products: [
        { value: '', label: 'No product' },
        ...(products ?? []).map(({ id, name, brand }) => ({
          value: id,
          label: brand ? `${name} (${brand})` : name,
        })),
      ],
    }),
    [ingredients, products],
  );
  // The sorted list alone can't tell a failed load from an empty catalogue. While `data` is
  // undefined the comparison is false, so the notice for an empty catalogue waits for an answer.
  const catalog = useIngredients();
  return {
    choices,
    isCatalogMissing: catalog.isLoadingError || isLoadingError,
    isCatalogEmpty: catalog.data?.length === 0,
  };
}

/**
 * The text brings its own separator, as it is appended directly to the total. A count of 1 gives "
 * · 1 line needs attention", 3 gives " · 3 lines need attention", and 0 gives nothing.
 */
function attentionText(count: number): string {
  return count ? ` · ${plural(count, 'line')} ${count === 1 ? 'needs' : 'need'} attention` : '';
}
