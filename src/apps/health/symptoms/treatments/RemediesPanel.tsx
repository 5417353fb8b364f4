/*
 * Shows the remedies of a symptom in one of three ways: how well they help, what to take in a
 * running episode, or what was taken in an ended one. The panel reads remedies and uses once and
 * passes them down, undefined until loaded, so that the lists can tell loading from empty. Rows
 * save for themselves: a button records a use, and a slider or time field corrects it.
 */
import { Plus } from 'lucide-react';
import { useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useRoom } from '#/ui/page/rooms.ts';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import { useMedicines } from '../../medicines/client.ts';
import { WeeklyLimitStrip } from '../../medicines/WeeklyLimitStrip.tsx';
import type { Episode, Symptom } from '../../records.ts';
import { TimeOnItsWay } from '../../remedies/CorrectableTime.tsx';
import { useRecordUse, useRemedyUses } from '../../remedies/client.ts';
import {
  answerTexts,
  byHelpfulness,
  isReadyToRate,
  remedyOutcomeText,
} from '../../remedies/outcomes.ts';
import { RemedyName } from '../../remedies/RemedyName.tsx';
import { RemedyUseTime } from '../../remedies/RemedyUseTime.tsx';
import type { Remedy, RemedyUse } from '../../remedies/records.ts';
import { nowWithin } from '../episodeTime.ts';
import look from '../symptoms.module.css';
import { DidItHelpSlider } from './DidItHelpSlider.tsx';
import { KeepAsMedicine } from './KeepAsMedicine.tsx';
import styles from './RemediesPanel.module.css';
import { SomethingElseForm, type SomethingElseFormProps } from './SomethingElseForm.tsx';
import { useNamedRemedies } from './useNamedRemedies.ts';

/** What helps a symptom; with an episode, what was taken during it. */
export function RemediesPanel({ symptom, episode }: { symptom: Symptom; episode?: Episode }) {
  const remedies = useNamedRemedies(symptom.uuid);
  // Without an episode the uuid is undefined, as uses are not shown then.
  const allUses = useRemedyUses(episode && symptom.uuid);
  const uses = allUses.data?.filter((use) => use.episode_uuid === episode?.uuid);
  // Medicines are read here just to wait for them: `LimitOrKeep` reads them again in the rows,
  // which would otherwise grow after they were drawn.
  const reads = [remedies, allUses, useMedicines()];
  // 400 stands in for an episode's panel if no height is known; without an episode there is no
  // guess.
  const { height = episode && 400 } = useRoom('remedies');
  // A read that ended without data. The panel then keeps its height, so the failure text does not
  // make the page below jump.
  const isMissing = [remedies, allUses].some(({ data, isFetched }) => isFetched && !data);
  // A new try after a failed read does not count as waiting, because `isFetched` is already true
  // by then.
  return (
    <KeptRoom
      name="remedies"
      isWaiting={reads.some(({ isLoading, isFetched }) => isLoading && !isFetched)}
      guess={height}
    >
      <div className={look.stack} style={{ minHeight: isMissing ? height : undefined }}>
        {episode?.ended_at ? (
          <WhatWasTaken symptom={symptom} remedies={remedies.data} uses={uses} />
        ) : episode ? (
          <WhatToTake symptom={symptom} episode={episode} remedies={remedies.data} uses={uses} />
        ) : (
          <WhatHelps remedies={remedies.data} />
        )}
        {(remedies.isError || allUses.isError) && (
          <ReadFailure>Could not load remedies. Try again.</ReadFailure>
        )}
      </div>
    </KeptRoom>
  );
}

/** Each list is undefined until it has loaded. */
interface FormProps {
  symptom: Symptom;
  remedies: Remedy[] | undefined;
  uses: RemedyUse[] | undefined;
}

/** Treatments are left out: they are in the list of the day. */
const whenNeeded = (remedies: Remedy[] = []) =>
  remedies.filter((remedy) => !remedy.schedule).sort(byHelpfulness);

function WhatHelps({ remedies }: Pick<FormProps, 'remedies'>) {
  // Undefined is not 0, so this text does not appear while the remedies are still loading.
  if (remedies?.length === 0) return <p className={look.quiet}>No remedies yet</p>;
  return (
    <ul className={look.rows}>
      {whenNeeded(remedies).map((remedy) => (
        <li key={remedy.uuid} className={look.row}>
          <Verdict remedy={remedy} />
        </li>
      ))}
    </ul>
  );
}

function WhatToTake({ symptom, episode, remedies, uses = [] }: FormProps & { episode: Episode }) {
  // A function and not a value, so that `used_at` is worked out at the press and not when the list
  // was drawn.
  const ofEpisode = () => ({ episode_uuid: episode.uuid, used_at: nowWithin(episode) });
  // `whenNeeded` filters first, which makes a new array, so its sorting leaves the order of the
  // loaded list alone.
  const listed = whenNeeded(remedies);
  return (
    <>
      {remedies?.length === 0 && <p className={look.quiet}>No remedies yet</p>}
      {listed.length > 0 && (
        <ul className={look.rows}>
          {listed.map((remedy) => (
            <RemedyToTake
              key={remedy.uuid}
              symptom={symptom}
              remedy={remedy}
              uses={uses.filter((use) => use.remedy_uuid === remedy.uuid)}
              ofEpisode={ofEpisode}
            />
          ))}
        </ul>
      )}
      <SomethingElseForm
        symptom={symptom}
        episode={episode}
        remedies={listed}
        ofEpisode={ofEpisode}
      />
    </>
  );
}

/**
 * `uses` holds just the uses of this remedy in the current episode; the parent has filtered them.
 */
interface RemedyToTakeProps extends Pick<SomethingElseFormProps, 'symptom' | 'ofEpisode'> {
  remedy: Remedy;
  uses: readonly RemedyUse[];
}

function RemedyToTake({ symptom, remedy, uses, ofEpisode }: RemedyToTakeProps) {
  // Decides below when a use is old enough to be rated, so the slider can appear without a new
  // read.
  const now = useNow();
  const { uuid, name } = remedy;
  const recording = useRecordUse(symptom.uuid);
  // Serves only as the button's key: the first press turns 0 into 1, and React puts a new button
  // in place of the old one.
  const [presses, setPresses] = useState(0);
  const add = () => {
    setPresses(presses + 1);
    recording.mutate({ remedy_uuid: uuid, ...ofEpisode() });
  };
  // A remedy that is not saved yet cannot be added, since a use refers to it by uuid. An unsaved
  // use shows its time alone; the field to correct it and the slider come once it is saved.
  return (
    <li className={styles.remedy}>
      <div className={styles.head}>
        <Verdict remedy={remedy} />
        <Button
          // The second half of a double press is no second use.
          key={presses}
          size="sm"
          variant="ghost"
          aria-label={`Add ${name}`}
          disabled={symptom.archived || isUnsaved(uuid)}
          onClick={add}
        >
          <Plus size={16} aria-hidden="true" />
        </Button>
        <HealthSaveFailure saving={recording} />
      </div>
      {uses.map((use) =>
        isUnsaved(use.uuid) ? (
          <TimeOnItsWay key={use.uuid} at={use.used_at} />
        ) : (
          <div key={use.uuid} className={styles.use}>
            <RemedyUseTime symptomUuid={symptom.uuid} use={use} />
            {isReadyToRate(use, now) && (
              <DidItHelpSlider symptomUuid={symptom.uuid} use={use} name={name} />
            )}
          </div>
        ),
      )}
      <LimitOrKeep symptom={symptom} remedy={remedy} />
    </li>
  );
}

/**
 * Goes through the uses and not the remedies, so a remedy taken twice has two rows, each with its
 * own time and answer.
 */
function WhatWasTaken({ symptom, remedies, uses }: FormProps) {
  if (uses?.length === 0) return <p className={look.quiet}>Nothing recorded</p>;
  return (
    <ul className={look.rows}>
      {uses?.map((use) => {
        // Can be undefined, while the remedies load or if the use's remedy is not among them. The
        // row then says `Remedy` and leaves out the weekly limit and the offer to keep it.
        const remedy = remedies?.find(({ uuid }) => uuid === use.remedy_uuid);
        // Unlike in a running episode, the question is asked without waiting for `isReadyToRate`.
        // An answer, `unsure` included, replaces the slider with its text.
        return (
          <li key={use.uuid} className={styles.remedy} inert={isUnsaved(use.uuid)}>
            <div className={styles.head}>
              <strong className={look.words}>
                {remedy ? <RemedyName remedy={remedy} /> : 'Remedy'}
              </strong>
              <RemedyUseTime symptomUuid={symptom.uuid} use={use} />
            </div>
            {remedy && <LimitOrKeep symptom={symptom} remedy={remedy} />}
            {use.helped ? (
              <p className={look.quiet}>{answerTexts[use.helped]}</p>
            ) : (
              <DidItHelpSlider
                symptomUuid={symptom.uuid}
                use={use}
                name={remedy?.name ?? 'Remedy'}
              />
            )}
          </li>
        );
      })}
    </ul>
  );
}

function Verdict({ remedy }: { remedy: Remedy }) {
  return (
    <span className={look.words}>
      <strong>
        <RemedyName remedy={remedy} />
      </strong>
      <span className={look.quiet}>{remedyOutcomeText(remedy)}</span>
    </span>
  );
}

function LimitOrKeep({ symptom, remedy }: { symptom: Symptom; remedy: Remedy }) {
  // Called before the returns, as a hook must run on every render, also for a remedy without a
  // medicine.
  const medicine = useMedicines().data?.find(({ uuid }) => uuid === remedy.medicine_uuid);
  // A remedy linked to a medicine shows the weekly limit, or nothing until that medicine is found.
  // It never gets the offer below, which would make a second medicine of it.
  if (remedy.medicine_uuid) return medicine && <WeeklyLimitStrip medicine={medicine} />;
  // Neither an archived symptom nor a remedy still being saved gets the offer.
  return (
    !symptom.archived &&
    !isUnsaved(remedy.uuid) && <KeepAsMedicine symptomUuid={symptom.uuid} remedy={remedy} />
  );
}
