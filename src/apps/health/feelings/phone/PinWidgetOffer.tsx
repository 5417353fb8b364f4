/*
 * Offers to pin the widget, and after a press explains how to add it by hand. The press refreshes
 * the phone's status, and the offer and its hint both vanish once that reports a widget.
 */
import { Smartphone } from 'lucide-react';
import styles from '../feelings.module.css';
import { RowWords } from '../LinkRow.tsx';
import { useFeelingsPhoneStatus, usePinWidget } from './client.ts';

/** Only shown on a phone whose home screen doesn't have the widget yet. */
export function PinWidgetOffer() {
  const { status } = useFeelingsPhoneStatus();
  const pin = usePinWidget();
  // Without a phone service or an account the status query is skipped and has no data, so nothing
  // shows there either.
  if (!status.data || status.data.hasWidget) return null;
  return (
    <div className={styles.section}>
      <div className={styles.rows}>
        <button
          type="button"
          className={styles.row}
          disabled={pin.isPending}
          onClick={() => pin.mutate()}
        >
          <RowWords
            icon={<Smartphone size={18} aria-hidden="true" />}
            name="Put these on your home screen"
            detail="One press there keeps a feeling without opening Ostrel"
          />
        </button>
      </div>
      {pin.isSuccess && (
        <p className={styles.quiet} role="status">
          Long-press the home screen, Widgets, Ostrel, Feelings.
        </p>
      )}
    </div>
  );
}
