/*
 * The page of one episode, found by the symptom and episode ids in the route. It reads the event
 * and the symptom separately and shows the details when both are there; a missing episode counts
 * as a failure. The title and the trail are worked out before that, from whatever has loaded, so
 * the frame is there from the start. Deleting leads back to the symptom's page.
 */
import { useState } from 'react';
import { useNavigate, useParams } from 'react-router';
import { formatDayLabel, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { capitalised } from '#/ui/kit/texts.ts';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { AFrameLater } from '#/ui/page/AFrameLater.tsx';
import { couldNotLoad } from '#/ui/page/couldNotLoad.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageSummary } from '#/ui/page/PageSummary.tsx';
import { useHealthEvent } from '../../client.ts';
import type { Episode, Symptom } from '../../records.ts';
import { useDeleteEpisode, useSymptom } from '../client.ts';
import { episodeCalendarDay } from '../episodeTime.ts';
import { symptomPath, trailTo } from '../paths.ts';
import { episodeOfSymptom, isDaily } from '../records.ts';
import { DurationBadge } from './DurationBadge.tsx';
import styles from './EpisodePage.module.css';
import { EpisodeSection } from './EpisodeSection.tsx';

export function EpisodePage() {
  const { symptom: symptomUuid = '', episode: episodeUuid } = useParams();
  const now = useNow();
  const onPhone = useDeviceClass() === 'mobile';
  const event = useHealthEvent(episodeUuid);
  const symptomRead = useSymptom(symptomUuid);
  const symptom = symptomRead.data;
  const episode = episodeOfSymptom(event.data, symptomUuid);
  // False until the symptom is known, so the title can change from a date to a day count once it
  // loads.
  const daily = symptom !== undefined && isDaily(symptom);
  const isLoading = event.isPending || symptomRead.isPending;
  // Both reads can succeed without yielding an episode for this symptom. Without the last
  // condition, there would then be neither data nor an error.
  const hasFailed = event.isError || symptomRead.isError || (!isLoading && !episode);

  const title = titleOf(episode, symptom, now);
  const [symptoms, above] = trailTo(symptomUuid, symptom);
  const place = episode?.details.place;
  // The entry for the symptom loses its icon on a phone if the episode has a place, as the title
  // there is the place's name.
  const trail = [
    symptoms,
    // A phone shows this icon before the title, where it doesn't belong if that is a place.
    onPhone && place ? { ...above, icon: undefined } : above,
    { label: title, phoneLabel: place?.name ?? symptom?.name },
  ];

  return (
    <PageFrame instrument breadcrumbs={trail}>
      <div className={styles.page}>
        <Loaded
          read={{
            data: episode && symptom && { episode, symptom },
            isError: hasFailed,
            // Either read may be the one that failed, so both are repeated.
            refetch: () => Promise.all([event.refetch(), symptomRead.refetch()]),
          }}
          loading="Loading episode…"
          failed={couldNotLoad('this episode', event)}
        >
          {(known) => (
            <>
              <div className={styles.head}>
                {!daily && <p className={styles.title}>{title}</p>}
                <PageSummary summary={<DurationBadge episode={known.episode} daily={daily} />} />
              </div>
              <EpisodeSection key={known.episode.uuid} {...known} />
              <AFrameLater>
                <DeleteEpisode {...known} />
              </AFrameLater>
            </>
          )}
        </Loaded>
      </div>
    </PageFrame>
  );
}

/**
 * Names the episode by its day count if the symptom is a daily one, and by its start date
 * otherwise. Until the episode has loaded, it is just called Episode.
 */
function titleOf(episode: Episode | undefined, symptom: Symptom | undefined, now: number): string {
  if (!episode) return 'Episode';
  const { started_at, ended_at } = episode;
  if (symptom && isDaily(symptom)) {
    // An episode that is over stays at the day on which it ended; an open one counts on with
    // `now`.
    const day = episodeCalendarDay(started_at, ended_at ?? now);
    return `${capitalised(symptom.episode_word)} · day ${day}`;
  }
  const day = toIsoDate(started_at);
  const year = day.slice(0, 4);
  // The year is added only when it differs from the current one.
  return toIsoDate(now).startsWith(year) ? formatDayLabel(day) : `${formatDayLabel(day)} ${year}`;
}

/**
 * The delete button and its confirmation. The mutation belongs to this component and not to the
 * dialog, so the button still shows that it is busy if the dialog is closed meanwhile.
 */
function DeleteEpisode({ episode, symptom }: { episode: Episode; symptom: Symptom }) {
  const navigate = useNavigate();
  const [isAsking, setIsAsking] = useState(false);
  const deleting = useDeleteEpisode(episode.uuid);
  // Replaces the history entry, so that going back doesn't lead to the page of a deleted episode.
  const leave = () => navigate(symptomPath(symptom), { replace: true });
  const word = symptom.episode_word;
  return (
    <div className={styles.deletion}>
      <Button variant="ghost" size="sm" busy={deleting} onClick={() => setIsAsking(true)}>
        Delete {word}
      </Button>
      {isAsking && (
        <ConfirmDialog
          title={`Delete this ${word}?`}
          saving={deleting}
          failureText="Could not save. Try again."
          onConfirm={() => deleting.mutate(undefined, leave)}
          onClose={() => setIsAsking(false)}
        >
          Remedy uses and medicine doses stay.
        </ConfirmDialog>
      )}
    </div>
  );
}
