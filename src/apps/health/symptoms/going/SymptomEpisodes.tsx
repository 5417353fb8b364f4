/*
 * Chooses what a symptom's section shows about its open episodes. A symptom for which `isDaily`
 * holds gets a link row for every open episode, with the start button below unless it is archived.
 * Any other symptom shows its first open episode, or the start button when there is none. Rows
 * whose uuid is still unsaved are inert.
 */
import { isUnsaved } from '#/platform/randomId.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import type { Episode, Symptom } from '../../records.ts';
import { episodeCalendarDay } from '../episodeTime.ts';
import { LinkRow } from '../LinkRow.tsx';
import { episodePath } from '../paths.ts';
import { PlaceThumbnail } from '../places/PlacePicture.tsx';
import { isDaily } from '../records.ts';
import look from '../symptoms.module.css';
import { OpenEpisodeRow } from './OpenEpisodeRow.tsx';
import { StartEpisodeButton } from './StartEpisodeButton.tsx';

/** A symptom's open episodes, and a way to start one. */
export function SymptomEpisodes({ symptom }: { symptom: Symptom }) {
  // Undefined for an empty list. Further open episodes are left out here, while the daily branch
  // below passes the whole list on.
  const [open] = symptom.open_episodes;
  if (isDaily(symptom)) return <PlacesAndStart symptom={symptom} />;
  return (
    <>
      {open && <OpenEpisodeRow key={open.uuid} symptom={symptom} episode={open} />}
      {/* It says so if it fails. Disabled, it hands the focus on. */}
      {(!open || isUnsaved(open.uuid)) && (
        <fieldset hidden={open !== undefined} disabled={open !== undefined}>
          <StartEpisodeButton asRow symptom={symptom} />
        </fieldset>
      )}
    </>
  );
}

export function PlacesAndStart({ symptom }: { symptom: Symptom }) {
  return (
    <div className={look.rows}>
      <OpenEpisodePlaces symptom={symptom} episodes={symptom.open_episodes} />
      {!symptom.archived && <StartEpisodeButton asRow symptom={symptom} />}
    </div>
  );
}

function OpenEpisodePlaces({ symptom, episodes }: { symptom: Symptom; episodes: Episode[] }) {
  const now = useNow();
  // An episode without an end is counted up to `now`, so its "Day" number grows while it stays
  // open.
  return episodes.map((episode) => (
    <LinkRow
      key={episode.uuid}
      to={episodePath(symptom, episode)}
      inert={isUnsaved(episode.uuid)}
      start={symptom.map && <PlaceThumbnail going placeKey={episode.details.place?.key} />}
      end={`Day ${episodeCalendarDay(episode.started_at, episode.ended_at ?? now)}`}
    >
      <strong>{episode.details.place?.name ?? symptom.name}</strong>
    </LinkRow>
  ));
}
