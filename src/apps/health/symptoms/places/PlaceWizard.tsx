/*
 * Leads the user from a body part to one of its areas, or to a form for a place off the map, and
 * ends at an episode. The search params hold the step: wizardStep reads them, and the handlers
 * write them again with setQuery, so nothing about the step lives in component state. A chosen
 * place is first looked up among the open episodes, and a match opens that episode instead of the
 * drawing. PlaceDraw and the form report a new episode through openStarted.
 */
import { useNavigate, useParams, useSearchParams } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import type { Episode, Symptom } from '../../records.ts';
import { useSymptom, useSymptomDay } from '../client.ts';
import { PlaceDraw } from '../drawing/PlaceDraw.tsx';
import { episodePath, symptomPath, trailTo } from '../paths.ts';
import { type BodyPlace, placeAreas, wholePartPlaces } from './bodyPlaces.ts';
import { ElsewhereForm } from './ElsewhereForm.tsx';
import { PlaceTiles } from './PlaceTiles.tsx';
import { PlaceTrail } from './PlaceTrail.tsx';
import styles from './places.module.css';
import { wizardStep } from './wizardStep.ts';

/** Asks where a new episode is. The address names the current step, so Back goes through the steps. */
export function PlaceWizard() {
  const { symptom: uuid = '' } = useParams();
  const symptom = useSymptom(uuid);
  const today = useSymptomDay(toIsoDate(useNow()));
  if (symptom.data && today.data) {
    // A symptom without an entry in today's data counts as having no open episodes.
    const open = today.data.symptoms.find((one) => one.uuid === uuid)?.open_episodes ?? [];
    // The key mounts the chooser afresh when the address moves to another symptom.
    return <PlaceChooser key={uuid} symptom={symptom.data} openEpisodes={open} />;
  }
  // Data is tested before errors, so the chooser stays up when both results are there, even if one
  // of them also reports an error.
  return (
    <PageFrame instrument breadcrumbs={[...trailTo(uuid, symptom.data), { label: 'Where is it?' }]}>
      {symptom.isError || today.isError ? (
        <Notice tone="error">Could not load places.</Notice>
      ) : (
        <LoadingLine>Loading places…</LoadingLine>
      )}
    </PageFrame>
  );
}

function PlaceChooser({ symptom, openEpisodes }: { symptom: Symptom; openEpisodes: Episode[] }) {
  const navigate = useNavigate();
  const [query, setQuery] = useSearchParams();
  const { part, place, showsForm, isOnlyPlace, steps } = wizardStep(symptom, query);
  const open = ({ uuid }: Episode) =>
    navigate(isUnsaved(uuid) ? symptomPath(symptom) : episodePath(symptom, { uuid }));
  // Back from the new episode must not lead to a step that would start another.
  const openStarted = (episode: Episode) =>
    navigate(episodePath(symptom, episode), { replace: true });
  // True means that an open episode has taken over and the caller must stop. Keys are compared
  // whole, so an episode at palm-left does not stand in the way of choosing hand-left.
  const openAt = (key: string) => {
    const going = openEpisodes.find(({ details }) => details.place?.key === key);
    if (going) open(going);
    return going !== undefined;
  };
  // An object given to setQuery replaces the whole query, so the part has to be repeated to
  // survive the choice of an area, as in part=hand-left&place=palm-left.
  const inPart: Record<string, string> = part ? { part: part.key } : {};

  const choosePlace = ({ key }: BodyPlace) => {
    if (!openAt(key)) setQuery({ ...inPart, place: key });
  };
  // The left hand has four areas and leads to ?part=hand-left, while the face has none and is
  // chosen at once. The test of tile.area comes first because placeAreas goes by partName and
  // would find the same four for palm-left.
  const chooseTile = (tile: BodyPlace) => {
    if (!tile.area && placeAreas(tile).length > 0) setQuery({ part: tile.key });
    else choosePlace(tile);
  };

  return (
    <PageFrame instrument breadcrumbs={[...trailTo(symptom.uuid, symptom), ...steps]}>
      <div className={styles.steps}>
        {place ? (
          <PlaceDraw
            key={place.key}
            symptom={symptom}
            place={place}
            onBack={() => {
              // An only place has no step before it, so Back leaves the wizard. React Router
              // counts its entries in history.state.idx: above 0 there is one to return to, and
              // otherwise, as when the address was opened directly, the place is taken out of the
              // query without adding an entry.
              if (isOnlyPlace) navigate(symptomPath(symptom), { replace: true });
              else if (window.history.state?.idx > 0) navigate(-1);
              else setQuery(inPart, { replace: true });
            }}
            onDone={openStarted}
          />
        ) : showsForm ? (
          <ElsewhereForm symptom={symptom} openAt={openAt} onStarted={openStarted} />
        ) : part ? (
          <>
            <PlaceTrail place={part} onClick={() => setQuery({})} />
            <PlaceTiles
              places={placeAreas(part)}
              openEpisodes={openEpisodes}
              onChoose={chooseTile}
            />
            <Button variant="ghost" onClick={() => choosePlace(part)}>
              The whole {part.part}
            </Button>
          </>
        ) : (
          <PlaceTiles
            places={wholePartPlaces(symptom.map)}
            openEpisodes={openEpisodes}
            onChoose={chooseTile}
            onElsewhere={() => setQuery({ elsewhere: '1' })}
          />
        )}
      </div>
    </PageFrame>
  );
}
