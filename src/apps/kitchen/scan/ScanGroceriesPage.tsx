import { Barcode, Camera, ReceiptText } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { errorText } from '#/api/ApiError.ts';
import { PickFileButton } from '#/ui/files/PickFileButton.tsx';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Tabs } from '#/ui/kit/Tabs.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { bringOnView } from '../bringOnView.ts';
import { BarcodeResultRow } from './BarcodeResultRow.tsx';
import { useScanBarcode, useScanReceipt } from './client.ts';
import { ReceiptReview } from './ReceiptReview.tsx';
import type { BarcodeMatch, ReceiptCandidate } from './records.ts';
import styles from './scan.module.css';

const stockPage = '/grocery/inventory';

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

/** Reads a photo, and adds nothing to stock until the user has checked what was read. */
export function ScanGroceriesPage() {
  const [kind, setKind] = useState<ScanKind>('receipt');
  const [message, setMessage] = useState<{ error?: string; success?: string }>({});
  const [candidates, setCandidates] = useState<ReceiptCandidate[]>([]);
  const [barcodes, setBarcodes] = useState<BarcodeMatch[]>([]);
  const receiptScan = useScanReceipt();
  const barcodeScan = useScanBarcode();
  const busy = receiptScan.isPending || barcodeScan.isPending;

  const read = async (photo: File) => {
    setMessage({});
    try {
      if (kind === 'receipt') {
        const found = await receiptScan.mutateAsync(photo);
        setCandidates(found);
        if (!found.length)
          setMessage({ error: 'No purchase lines were found. Try a sharper photo in good light.' });
      } else {
        const found = await barcodeScan.mutateAsync(photo);
        setBarcodes(found);
        if (!found.length)
          setMessage({
            error: 'No barcode was found. Fill the frame with the barcode and try again.',
          });
      }
    } catch (failure) {
      setMessage({ error: errorText(failure, 'The image could not be read.') });
    }
  };

  const failure = message.error && <Notice tone="error">{message.error}</Notice>;
  const success = message.success && (
    <Notice ref={bringOnView} tone="success">
      {message.success} <Link to={stockPage}>See stock</Link>
    </Notice>
  );
  const panels = {
    receipt: candidates.length ? (
      <ReceiptReview
        candidates={candidates}
        onImported={(success) => {
          setCandidates([]);
          setMessage({ success });
        }}
        onDiscard={() => setCandidates([])}
      />
    ) : (
      <PhotoSection kind="receipt" busy={busy} onPick={read} />
    ),
    barcode: <PhotoSection kind="barcode" busy={busy} onPick={read} />,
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
              {value === kind && success}
              {panels[value]}
              {value === kind && failure}
              {value === 'barcode' && !barcodeScan.isPending && <Barcodes barcodes={barcodes} />}
            </div>
          ),
        }))}
        value={kind}
        onChange={(chosen) => {
          setKind(chosen);
          setMessage({});
        }}
      />
    </PageFrame>
  );
}

function KindLabel({ kind }: { kind: ScanKind }) {
  const { Icon, label } = scanKinds[kind];
  return (
    <span className={styles.kind}>
      <Icon size={16} aria-hidden="true" />
      {label}
    </span>
  );
}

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

function Barcodes({ barcodes }: { barcodes: BarcodeMatch[] }) {
  return (
    barcodes.length > 0 && (
      <SectionCard title="Decoded barcodes" label="Decoded barcodes" flush>
        <ul className={rows.sectionList}>
          {barcodes.map((match) => (
            <BarcodeResultRow key={match.barcode} match={match} />
          ))}
        </ul>
      </SectionCard>
    )
  );
}
