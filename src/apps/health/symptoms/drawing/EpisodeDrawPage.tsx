/*
 * Loads an episode, its symptom and its media by the ids in the route, and opens the editor once
 * all three are there. Leaving the editor, by back or by done, replaces the history entry, so the
 * browser's back button doesn't reopen it.
 */
import { useNavigate, useParams } from 'react-router';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { useHealthEvent } from '../../client.ts';
import { useSymptom } from '../client.ts';
import { episodePath, trailTo } from '../paths.ts';
import { findBodyPlace } from '../places/bodyPlaces.ts';
import { episodeOfSymptom } from '../records.ts';
import { useEpisodeMedia } from './client.ts';
import { PlaceDraw } from './PlaceDraw.tsx';

/** Today's drawing of an episode, which starts as a copy of the newest one. */
export function EpisodeDrawPage() {
  const { symptom: symptomUuid = '', episode: episodeUuid = '' } = useParams();
  const navigate = useNavigate();
  const event = useHealthEvent(episodeUuid);
  const symptom = useSymptom(symptomUuid);
  const media = useEpisodeMedia(episodeUuid);
  const reads = [event, symptom, media];

  const episode = episodeOfSymptom(event.data, symptomUuid);
  // A symptom without a map gets no place, even if the episode names one, and the page then ends
  // at "Drawing unavailable."
  const place = symptom.data?.map ? findBodyPlace(episode?.details.place?.key) : undefined;
  const drawings = media.data?.drawings ?? [];
  // Falling back to the last entry relies on the list running from oldest to newest.
  const drawing = drawings.find(({ date }) => date === toIsoDate()) ?? drawings.at(-1);
  const path = episodePath({ uuid: symptomUuid }, { uuid: episodeUuid });
  const steps = place
    ? [{ label: place.name, path }, { label: place.name }]
    : [{ label: 'Drawing' }];

  // Errors are checked before pending reads, so one failed first load shows at once while others
  // still run. A failed refetch is no loading error and leaves the editor open.
  return (
    <PageFrame instrument breadcrumbs={[...trailTo(symptomUuid, symptom.data), ...steps]}>
      {reads.some((read) => read.isLoadingError) ? (
        <Notice tone="error">Could not load drawing.</Notice>
      ) : reads.some((read) => read.isPending) ? (
        <LoadingLine>Loading drawing…</LoadingLine>
      ) : symptom.data && episode && place ? (
        <PlaceDraw
          key={episode.uuid}
          symptom={symptom.data}
          place={place}
          episode={episode}
          initial={drawing?.strokes}
          onBack={() => navigate(path, { replace: true })}
          onDone={() => navigate(path, { replace: true })}
        />
      ) : (
        <Notice tone="error">Drawing unavailable.</Notice>
      )}
    </PageFrame>
  );
}
