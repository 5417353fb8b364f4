/*
 * Lists medicines that are taken without a schedule, with a button that logs a dose now and the
 * times of today's doses below it. One lookup of remedy uses is read for the whole list and
 * consulted in both directions: it decides whether a press is logged as a use of a remedy or as a
 * plain dose, and whether a logged time is corrected through its use or directly. Presses that are
 * still being sent are counted after the logged doses, which gives the next press its place.
 */
import { Plus } from 'lucide-react';
import { memo, type Ref } from 'react';
import { Link } from 'react-router';
import { wasNeverSent } from '#/api/waiting.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import { CorrectableTime, TimeOnItsWay } from '../../remedies/CorrectableTime.tsx';
import { RemedyUseTime } from '../../remedies/RemedyUseTime.tsx';
import { nameWithStrength } from '../../remedies/treatmentTexts.ts';
import { useCorrectDose, useLogDose, useNewDoses } from '../client.ts';
import { PillIcon } from '../PillIcon.tsx';
import { medicinePagePath } from '../paths.ts';
import { dosesOf, isRunningLow, type Medicine, type MedicineDose } from '../records.ts';
import rows from '../rows.module.css';
import { stockSummary } from '../stock/stockTexts.ts';
import { WeeklyLimitStrip } from '../WeeklyLimitStrip.tsx';
import styles from './doses.module.css';
import { type MedicineUseMatch, type MedicineUses, useMedicineUses } from './useMedicineUses.ts';

export interface AsNeededRowsProps {
  medicines: readonly Medicine[];
  /** Today's doses without a time, of all medicines. */
  logged: readonly MedicineDose[] | undefined;
  label?: string;
  ref?: Ref<HTMLUListElement>;
}

export function AsNeededRows({ medicines, logged, label, ref }: AsNeededRowsProps) {
  // Read here once, so that the rows agree on which remedies match.
  const lookup = useMedicineUses();
  return (
    <ul ref={ref} aria-label={label} className={rows.list}>
      {medicines.map((medicine) => (
        <AsNeededRow key={medicine.uuid} medicine={medicine} logged={logged} lookup={lookup} />
      ))}
    </ul>
  );
}

interface AsNeededRowProps extends Pick<AsNeededRowsProps, 'logged'> {
  medicine: Medicine;
  /**
   * The memoized row compares this by identity, so it can skip a render only while the lookup
   * stays the same object.
   */
  lookup: MedicineUses;
}

/** A medicine without a schedule: "+" logs a dose, and the time of each of today's can be corrected. */
const AsNeededRow = memo(function AsNeededRow({ medicine, logged, lookup }: AsNeededRowProps) {
  // `logged` holds the doses of all medicines and is undefined until it is read; the count below
  // needs a list in either case.
  const doses = dosesOf(logged, medicine);
  // These decide what a press logs, which is why the button stays busy until the lookup is known.
  const matches = lookup.matchesOf(medicine.uuid);
  // With two logged doses and one on its way at place 3, `next` is 4. Once that dose is in the
  // list, the count is 3 and the addition at place 3 is dropped, so `next` is still 4 and the
  // button keeps its key.
  const { additions, next } = useNewDoses(medicine.uuid, doses.length);
  // `next` becomes part of the save's mutation key, from which `useNewDoses` reads the place of a
  // pending press.
  const logging = useLogDose(medicine, remedyUseOf(matches), next);
  const { count, note } = stockSummary(medicine);
  return (
    <li className={styles.asNeeded} inert={isUnsaved(medicine.uuid)}>
      <div className={rows.row}>
        <PillIcon form={medicine.form} color={medicine.color} />
        <span className={rows.words}>
          <Link to={medicinePagePath(medicine.uuid)} className={rows.name}>
            {nameWithStrength(medicine)}
          </Link>
          <span className={classes(rows.note, isRunningLow(medicine) && rows.warning)}>
            {dotted(count, note)}
          </span>
        </span>
        <Button
          // The second half of a double press is no second dose.
          key={next}
          variant="ghost"
          aria-label={`Add ${medicine.name}`}
          busy={!lookup.isKnown}
          onClick={() => logging.mutate()}
        >
          <Plus size={18} aria-hidden="true" />
        </Button>
      </div>
      {next > 1 && (
        <div className={styles.logged}>
          {doses.map((dose) => (
            <AsNeededDoseTime key={dose.uuid} dose={dose} lookup={lookup} />
          ))}
          {additions.map(({ id, pressedAt }) => (
            <TimeOnItsWay key={id} at={pressedAt} />
          ))}
        </div>
      )}
      <WeeklyLimitStrip medicine={medicine} />
      {lookup.error && <ReadFailure>Could not load remedies.</ReadFailure>}
      <HealthSaveFailure saving={logging} />
    </li>
  );
});

/** A dose taken during a symptom's only open episode counts as a use of that remedy. */
function remedyUseOf(matches: readonly MedicineUseMatch[]) {
  // The first match that qualifies wins, so one press logs at most one use even if several
  // symptoms have this remedy.
  for (const { symptom, remedy } of matches) {
    // Without a running episode `episode` is undefined; with two or more, `another` is set. Both
    // are passed over, since the use could not be assigned to one episode.
    const [episode, another] = symptom.open_episodes.filter(({ ended_at }) => !ended_at);
    if (symptom.archived || !episode || another) continue;
    // `useLogDose` puts the symptom into the request's URL and sends the other two as its data.
    return { symptom: symptom.uuid, remedy_uuid: remedy.uuid, episode_uuid: episode.uuid };
  }
  // Without a use, `useLogDose` logs a plain dose for today.
  return undefined;
}

/**
 * One of today's logged times. If the dose came from the use of a remedy, the control for that use
 * takes over; otherwise the dose itself is moved or removed.
 */
function AsNeededDoseTime({ dose, lookup }: { dose: MedicineDose; lookup: MedicineUses }) {
  const { uuid, taken_at, medicine } = dose;
  const changing = useCorrectDose(dose);
  const { lastSave } = changing;
  // It may have been logged anew: what is pressed now would be about one that is gone by then.
  const isMoving = lastSave?.state.status === 'pending' && !wasNeverSent(lastSave);
  // Has to stay below `useCorrectDose`, since hooks must run on every render. Without an id or an
  // instant there is nothing to correct.
  if (!uuid || !taken_at) return null;
  for (const { symptom, uses } of lookup.matchesOf(medicine.uuid)) {
    // A use names the dose that was added for it, which is the link back from the dose.
    const use = uses.find(({ dose_uuid }) => dose_uuid === uuid);
    if (use) return <RemedyUseTime symptomUuid={symptom.uuid} use={use} />;
  }
  // Reached when no use is found, which is also so while the uses are still unread. The control is
  // therefore disabled until the lookup is ready: a dose that belongs to a use should not be moved
  // on its own.
  return (
    <>
      <CorrectableTime
        at={taken_at}
        name={medicine.name}
        fieldLabel="Time taken"
        disabled={!lookup.ready || isMoving}
        saving={changing}
        onMove={changing.mutate}
        onRemove={(close) => changing.mutate(null, close)}
      />
      {lookup.error && <ReadFailure>Could not load this medicine’s uses.</ReadFailure>}
    </>
  );
}
