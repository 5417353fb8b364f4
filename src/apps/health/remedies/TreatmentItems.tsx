import { Link } from 'react-router';
import { Switch } from '#/ui/kit/Switch.tsx';
import { useHealthMutation } from '../client.ts';
import { SaveFailure } from '../SaveFailure.tsx';
import { markTreatment } from './client.ts';
import type { TreatmentPlanItem } from './records.ts';
import styles from './TreatmentItems.module.css';
import { nameWithStrength, treatmentStatusText } from './treatmentTexts.ts';

export function TreatmentItems({ items }: { items: readonly TreatmentPlanItem[] }) {
  return (
    <ul className={styles.list}>
      {items.map((item) => (
        <TreatmentDueItem
          key={[item.symptom_uuid, item.remedy.uuid, item.day, item.time].join()}
          item={item}
        />
      ))}
    </ul>
  );
}

/** A treatment of the day: ticked off when it is due, otherwise told when it was and will be. */
function TreatmentDueItem({ item }: { item: TreatmentPlanItem }) {
  const { medicine_uuid } = item.remedy;
  const name = nameWithStrength(item.remedy);
  const detail = item.due
    ? item.places.map((place) => place.name).join(', ')
    : treatmentStatusText(item);
  const marking = useHealthMutation((done: boolean) => markTreatment(item, done ? 'done' : null), {
    medicineWrite: Boolean(medicine_uuid),
    failedAfterLeaving: () => ({ message: `Could not save whether ${name} was done.` }),
  });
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
              checked={marking.isPending ? marking.variables : item.status === 'done'}
              disabled={marking.isPending}
              onChange={(done) => marking.mutate(done)}
            />
          </>
        )}
      </div>
      <SaveFailure error={marking.error} />
    </li>
  );
}
