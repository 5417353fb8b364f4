/*
 * Turns a photo into a receipt to review or a list of barcodes, on two tabs. A receipt that was
 * read becomes the form's draft, and whether that draft has lines decides between the photo
 * section and the review. Barcodes are held in plain state and listed below their photo section.
 * The page owns both scans and the import, so they outlast a change of the panel. A finished
 * import leaves a text that is shown on the receipt tab until the next photo or a change of tab.
 */
import { Barcode, Camera, ReceiptText } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { useIsBusy } from '#/api/waiting.ts';
import { randomId } from '#/platform/randomId.ts';
import { toLocalDateTimeValue } from '#/ui/dates/dates.ts';
import { useForm } from '#/ui/fields/useForm.ts';
import { PickFileButton } from '#/ui/files/PickFileButton.tsx';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { Tabs } from '#/ui/kit/Tabs.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { bringOnView } from '#/ui/kit/whenDrawn.ts';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { formatEuro, sumEuros } from '../amounts.ts';
import { BarcodeResultRow } from './BarcodeResultRow.tsx';
import { useImportReceipt, useScanBarcode, useScanReceipt } from './client.ts';
import { ReceiptReview } from './ReceiptReview.tsx';
import {
  type BarcodeMatch,
  type Receipt,
  type ReceiptImport,
  receiptLineFromCandidate,
} from './records.ts';
import styles from './scan.module.css';

const stockPage = '/grocery/inventory';

/**
 * The keys also pick the scan, the panel and the tab. Another kind needs an entry in `scans` and
 * `panels` and in the list of tabs too.
 */
const scanKinds = {
  receipt: {
    label: 'Receipt',
    Icon: ReceiptText,
    advice: 'Photograph the whole receipt',
    how: 'Text is read on the Ostrel server and can be misread, so you review every line before saving.',
    choose: 'Choose receipt photo',
  },
  barcode: {
    label: 'Barcode',
    Icon: Barcode,
    advice: 'Photograph the barcode up close',
    how: 'Barcodes are matched against the products in your catalog.',
    choose: 'Choose barcode photo',
  },
};
type ScanKind = keyof typeof scanKinds;

/**
 * No lines means that there is no receipt, which is how the page knows to ask for a photo.
 */
const noReceipt: Receipt = { purchaseId: '', lines: [], store: '', boughtOn: '' };

/** Reads a photo. Nothing is added to stock until the user has checked the result. */
export function ScanGroceriesPage() {
  const [kind, setKind] = useState<ScanKind>('receipt');
  // The success text of the last import, or undefined when there is none to show.
  const [imported, setImported] = useState<string>();
  // Kept as a draft, since a user who lacks an ingredient has to go to the catalogue and come back.
  const form = useForm(noReceipt, { keptAs: 'receipt' });
  const { draft: receipt, change } = form;
  // Replaced as a whole by each scan and, unlike the receipt, not kept as a draft.
  const [barcodes, setBarcodes] = useState<BarcodeMatch[]>([]);
  // Sets all four fields, so nothing of an earlier receipt remains. The new id marks this purchase
  // for the server and, as the key of `ReceiptReview`, gives it fresh state. The time starts at
  // the moment of reading, for the user to correct.
  const scans = {
    receipt: useScanReceipt((found) =>
      change({
        purchaseId: randomId(),
        lines: found.map(receiptLineFromCandidate),
        store: '',
        boughtOn: toLocalDateTimeValue(Date.now()),
      }),
    ),
    barcode: useScanBarcode(setBarcodes),
  };
  // One flag for both kinds, so the photo button of either tab waits while the other's photo is
  // read.
  const isScanning = useIsBusy(scans.receipt, scans.barcode);
  const importing = useImportReceipt({
    form,
    store: (_answer, { purchase_id }) => {
      // What was typed since can't change the purchase. After "Start over", it is about another one.
      if (form.hasMore() && purchase_id === receipt.purchaseId) form.discard();
    },
    // Built from what was sent, since the draft may have been discarded or edited by now.
    onSaved: (sent) => setImported(importedText(sent)),
  });

  const photoSection = (of: ScanKind) => (
    <PhotoSection
      kind={of}
      busy={isScanning}
      onPick={(photo) => {
        // Otherwise the success text of the previous import would stand above the next receipt.
        setImported(undefined);
        scans[of].mutate(photo);
      }}
    />
  );
  // Both panels are built in each render, and the tabs pick theirs by kind. The key remounts the
  // review for a new purchase, which clears its error texts.
  const panels = {
    receipt: receipt.lines.length ? (
      <ReceiptReview
        key={receipt.purchaseId}
        receipt={receipt}
        importing={importing}
        onChange={change}
        onDiscard={form.discard}
      />
    ) : (
      photoSection('receipt')
    ),
    barcode: photoSection('barcode'),
  };

  return (
    <PageFrame narrow breadcrumbs={[{ label: 'Stock', path: stockPage }, { label: 'Scan' }]}>
      <PageHeader
        back={{ to: stockPage, label: 'Stock' }}
        title="Scan groceries"
        summary="Read a receipt or a product barcode from a photo, check it, then add it to stock."
      />
      <Tabs
        label="What to scan"
        tabs={(['receipt', 'barcode'] as const).map((value) => ({
          value,
          label: <KindLabel kind={value} />,
          panel: (
            <div className={styles.panel}>
              {value === 'receipt' && imported && (
                <Notice ref={bringOnView} tone="success">
                  {imported} <Link to={stockPage}>See stock</Link>
                </Notice>
              )}
              {panels[value]}
              <SaveFailure saving={scans[value]}>The image could not be read.</SaveFailure>
              {value === 'barcode' && <Barcodes barcodes={barcodes} />}
            </div>
          ),
        }))}
        value={kind}
        onChange={(chosen) => {
          setKind(chosen);
          // `kind` is still the tab being left, because `setKind` shows only in the next render.
          // So leaving the receipt tab clears its success text, and the scan that is reset is the
          // one left behind, whose failure would otherwise still be there on return.
          if (kind === 'receipt') setImported(undefined);
          scans[kind].reset();
        }}
      />
    </PageFrame>
  );
}

/**
 * Counts lines and not pieces: two lines with an amount of 6 each are "2 items". The total adds up
 * the `actual_cost` of the same lines.
 */
function importedText({ lines, retailer_name: store }: ReceiptImport): string {
  const total = formatEuro(sumEuros(lines.map((line) => line.actual_cost)));
  return `Added ${plural(lines.length, 'item')} to stock and recorded ${total} spent at ${store}.`;
}

/**
 * The icon is hidden from screen readers, as the label beside it says the same.
 */
function KindLabel({ kind }: { kind: ScanKind }) {
  const { Icon, label } = scanKinds[kind];
  return (
    <span className={styles.kind}>
      <Icon size={16} aria-hidden="true" />
      {label}
    </span>
  );
}

/**
 * Holds no state, and hands the picked file straight to the page. `capture` asks phones for the
 * rear camera, and `accept` only guides the picker, so it doesn't prove the type of the file.
 */
function PhotoSection(props: { kind: ScanKind; busy: boolean; onPick: (photo: File) => void }) {
  const { kind, busy, onPick } = props;
  const { label, advice, how, choose } = scanKinds[kind];
  return (
    <section className={styles.photo} aria-label={`${label} photo`}>
      <Text weight="semibold">{advice}</Text>
      <Text size="sm" color="subtle">
        {how}
      </Text>
      <PickFileButton
        accept="image/jpeg,image/png,image/webp"
        capture="environment"
        inputLabel={`${label} photo`}
        loading={busy}
        onPick={onPick}
      >
        <Camera size={16} aria-hidden="true" />
        {choose}
      </PickFileButton>
      <Text size="xs" color="subtle">
        On a phone this can open the camera.
      </Text>
    </section>
  );
}

/**
 * Rows are keyed by barcode, so one that is found again in the next photo keeps its mounted row.
 * Comparing the length matters, since a bare 0 would be drawn as text.
 */
function Barcodes({ barcodes }: { barcodes: BarcodeMatch[] }) {
  return (
    barcodes.length > 0 && (
      <SectionCard title="Decoded barcodes" label="Decoded barcodes" flush>
        <ul>
          {barcodes.map((match) => (
            <BarcodeResultRow key={match.barcode} match={match} />
          ))}
        </ul>
      </SectionCard>
    )
  );
}
