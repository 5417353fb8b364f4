/*
 * Lists treatments of a day as rows, with a switch on those that are due. A row saves its own mark
 * through useMarkTreatment and shows a failure of that saving beneath itself, so one failed tick
 * does not affect its neighbours.
 */
import { Link } from 'react-router';
import { Switch } from '#/ui/kit/Switch.tsx';
import { HealthSaveFailure } from '../HealthSaveFailure.tsx';
import { useMarkTreatment } from './client.ts';
import type { TreatmentPlanItem } from './records.ts';
import styles from './TreatmentItems.module.css';
import { nameWithStrength, treatmentStatusText } from './treatmentTexts.ts';

export function TreatmentItems({ items }: { items: readonly TreatmentPlanItem[] }) {
  // An item has no id of its own, and one remedy can occur at several times of a day, so the key
  // joins symptom, remedy, day and time.
  return (
    <ul>
      {items.map((item) => (
        <TreatmentDueItem
          key={[item.symptom_uuid, item.remedy.uuid, item.day, item.time].join()}
          item={item}
        />
      ))}
    </ul>
  );
}

/** A treatment of the day: with a tick if it is due, otherwise with its last and next time. */
function TreatmentDueItem({ item }: { item: TreatmentPlanItem }) {
  const { medicine_uuid } = item.remedy;
  const name = nameWithStrength(item.remedy);
  // A due item without places gives an empty text, and the detail is then left out altogether.
  const detail = item.due
    ? item.places.map((place) => place.name).join(', ')
    : treatmentStatusText(item);
  // Switching off sends null, which clears the mark, rather than a status of its own.
  const marking = useMarkTreatment(item);
  return (
    <li className={styles.item}>
      <div className={styles.row}>
        <div className={styles.words}>
          <strong>
            {medicine_uuid ? (
              <Link to={`/medicine/${encodeURIComponent(medicine_uuid)}`}>{name}</Link>
            ) : (
              name
            )}
          </strong>
          {detail && <span className={styles.detail}>{detail}</span>}
        </div>
        {item.due && (
          <>
            <span className={styles.time}>{item.time}</span>
            <Switch
              label={`${name} ${item.time}`}
              checked={item.status === 'done'}
              onChange={(done) => marking.mutate(done ? 'done' : null)}
            />
          </>
        )}
      </div>
      <HealthSaveFailure saving={marking} />
    </li>
  );
}
