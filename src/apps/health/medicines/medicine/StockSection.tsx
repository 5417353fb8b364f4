/*
 * Shows what is left of a medicine, when it runs out and how full the pack is, with buttons to add
 * a pack or correct the count. It keeps no state: each text is worked out from the given medicine,
 * and the buttons only open a sheet for its uuid. A new count therefore appears when the parent
 * passes an updated medicine.
 */
import { Plus } from 'lucide-react';
import type { CSSProperties } from 'react';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { ProgressBar } from '#/ui/kit/ProgressBar.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { amountText, unitWord } from '../amounts.ts';
import { pillColor } from '../PillIcon.tsx';
import { isRunningLow, type MedicineWithHistory } from '../records.ts';
import rows from '../rows.module.css';
import {
  lastPackText,
  lowWarningText,
  runOutText,
  stockCountText,
  stockPercent,
} from '../stock/stockTexts.ts';
import { useMedicineSheet } from '../useMedicineSheet.ts';
import styles from './medicine.module.css';

export function StockSection({
  medicine,
  today,
}: {
  medicine: MedicineWithHistory;
  today: string;
}) {
  const { openPack, openCount } = useMedicineSheet();
  const { uuid, stock, unit, color, stock_changes } = medicine;
  const runOut = runOutText(medicine);
  // Compared with null further down, so that 0 percent still draws an empty bar, while an unknown
  // share draws none.
  const percent = stockPercent(medicine);
  // Joins the last pack and the low-stock warning in one line; if the result is empty, the
  // paragraph is left out.
  const footer = dotted(lastPackText(stock_changes, unit, today), lowWarningText(medicine));
  // A stock above zero is split, so that only the number gets the large style: for 12, the amount
  // comes first, then the unit and 'left'. Null and zero have no such number to stress, so
  // `stockCountText` supplies the whole text for them.
  return (
    <SectionCard
      title="Stock"
      label="Stock"
      action={isRunningLow(medicine) && <Badge variant="warning">Running low</Badge>}
    >
      <p className={rows.line}>
        {stock !== null && stock > 0 ? (
          <>
            <span className={styles.count}>{amountText(stock)}</span> {unitWord(stock, unit)} left
          </>
        ) : (
          <span className={styles.count}>{stockCountText(stock, unit)}</span>
        )}
      </p>
      {runOut && (
        <p className={rows.line}>
          Runs out <strong>{runOut.day}</strong> · {runOut.rest}
        </p>
      )}
      {percent !== null && (
        <ProgressBar
          label="Left of a pack"
          value={percent}
          max={100}
          style={{ '--progress-color': pillColor(color) } as CSSProperties}
        />
      )}
      <div className={rows.inline}>
        <Button size="sm" onClick={() => openPack(uuid)}>
          <Plus size={16} aria-hidden="true" /> Add a pack
        </Button>
        <Button size="sm" variant="ghost" onClick={() => openCount(uuid)}>
          Correct the count
        </Button>
      </div>
      {footer && <p className={rows.note}>{footer}</p>}
    </SectionCard>
  );
}
