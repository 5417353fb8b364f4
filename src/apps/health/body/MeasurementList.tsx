/*
 * Lists one page of measurements, each with its figures and buttons to edit or delete it. Only
 * part of the page is drawn at first, and `useGrowingList` says how many rows to show and what to
 * put after them. The changes themselves are left to the parent.
 */
import type { PagedResult } from '#/api/apiRequest.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { formatLongDate } from '#/ui/dates/formatLongDate.ts';
import { useZone } from '#/ui/dates/useNow.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { formatNumber } from '#/ui/kit/formatNumber.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import styles from './body.module.css';
import type { BodyMeasurement } from './records.ts';

interface MeasurementListProps {
  page: PagedResult<BodyMeasurement>;
  onEdit: (measurement: BodyMeasurement) => void;
  onDelete: (id: string) => void;
}

/**
 * A row that isn't saved yet is inert, so its buttons can't be used until it is.
 */
export function MeasurementList({ page, onEdit, onDelete }: MeasurementListProps) {
  useZone();
  const { shown, end } = useGrowingList(page.page_items.length, { step: 10 });
  // Checks the page number too: a later page can be empty just after its only row was deleted,
  // though earlier measurements exist. The hooks stand above this return because they must run on
  // every render.
  if (page.page === 0 && page.page_items.length === 0)
    return (
      <Text color="subtle" size="sm">
        No measurements yet. Log your weight to start the chart.
      </Text>
    );
  return (
    <>
      <ul>
        {page.page_items.slice(0, shown).map((one) => (
          <li key={one.uuid} className={styles.row} inert={isUnsaved(one.uuid)}>
            <Figures measurement={one} />
            <Button variant="ghost" size="sm" onClick={() => onEdit(one)}>
              Edit
            </Button>
            <Button variant="ghost" size="sm" onClick={() => onDelete(one.uuid)}>
              Delete
            </Button>
          </li>
        ))}
      </ul>
      {end}
    </>
  );
}

function Figures({ measurement }: { measurement: BodyMeasurement }) {
  const { weight_kg, measured_at, body_fat_pct, waist_cm, chest_cm, hips_cm, notes } = measurement;
  // Leaves out what wasn't measured: a waist of 80 and hips of 95 without a chest give "Waist 80
  // cm · Hips 95 cm". If all three are null the text is empty, and its line isn't drawn.
  const girths = Object.entries({ Waist: waist_cm, Chest: chest_cm, Hips: hips_cm })
    .flatMap(([name, cm]) => (cm === null ? [] : `${name} ${formatNumber(cm)} cm`))
    .join(' · ');
  return (
    <div className={styles.lines}>
      <strong>{formatNumber(weight_kg)} kg</strong>
      <span>
        {formatLongDate(measured_at)}
        {body_fat_pct !== null && ` · ${formatNumber(body_fat_pct)}% body fat`}
      </span>
      {girths && <span>{girths}</span>}
      {notes && <span>{notes}</span>}
    </div>
  );
}
