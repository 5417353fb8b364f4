/*
 * Lists the symptoms, archived ones included, with buttons that move them. A move goes to
 * `useSymptomOrder` as the whole list in its new order, is shown from there at once, and is saved
 * in the background. Below the list stands the form for a new symptom, which is there even while
 * the list is loading or has failed.
 */
import { Link } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { classes } from '#/ui/kit/classes.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import grid from '#/ui/page/pageGrid.module.css';
import { HealthSaveFailure } from '../HealthSaveFailure.tsx';
import { HealthTypeLabel } from '../HealthTypeLabel.tsx';
import type { Symptom } from '../records.ts';
import { useSymptomOrder, useSymptoms } from './client.ts';
import { NewSymptomForm } from './NewSymptomForm.tsx';
import { symptomPath } from './paths.ts';
import { inOrder } from './records.ts';
import styles from './SymptomOrderSettings.module.css';
import { MoveButtons } from './setup/MoveButtons.tsx';
import look from './symptoms.module.css';

/** The order of all symptoms, in the Health section of the settings. */
export function SymptomOrderSettings() {
  return (
    <div className={look.stack}>
      <h3 className={styles.heading}>
        <HealthTypeLabel type="episode">Symptoms</HealthTypeLabel>
      </h3>
      <Loaded read={useSymptoms()} loading={null} failed="Could not load symptoms." guess={146}>
        {(all) => <OrderedSymptoms all={all} />}
      </Loaded>
      <NewSymptomForm />
    </div>
  );
}

/**
 * A component of its own, because its hook needs the list that `Loaded` passes on once it is read.
 */
function OrderedSymptoms({ all }: { all: Symptom[] }) {
  const moving = useSymptomOrder(all);
  // Sorts `shown` and not `all`, which would lack the moves that are still being saved. A
  // symptom's place in the moved list becomes its order: after A, C, B, C has 1 and B has 2.
  const symptoms = inOrder(moving.shown);
  // `index` counts in the sorted list, so `MoveButtons` has to get that same list. A row is inert
  // until its symptom is saved, as the order that is sent leaves it out.
  return (
    <>
      <ul className={look.rows}>
        {symptoms.map((symptom, index) => (
          <li key={symptom.uuid} className={look.row} inert={isUnsaved(symptom.uuid)}>
            <Link to={symptomPath(symptom)} className={classes(look.words, grid.plainLink)}>
              <HealthTypeLabel type="episode">
                {symptom.name}
                {symptom.archived && ' · archived'}
              </HealthTypeLabel>
            </Link>
            {symptoms.length > 1 && (
              <MoveButtons
                name={symptom.name}
                list={symptoms}
                index={index}
                onMove={moving.mutate}
              />
            )}
          </li>
        ))}
      </ul>
      <HealthSaveFailure saving={moving} />
    </>
  );
}
