/*
 * Combines a symptom's open episodes, from the symptom itself, with a small chart of recent ones,
 * from a read of the last year. Medicines and their uses are read separately, and the chart
 * doesn't wait for them.
 */
import { isUnsaved } from '#/platform/randomId.ts';
import { addDays, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { HealthCard } from '../HealthCard.tsx';
import type { Symptom } from '../records.ts';
import { useRemedyUses, useSymptomRemedies } from '../remedies/client.ts';
import { useSymptomEpisodes } from './client.ts';
import { EpisodesByHourChart } from './EpisodesByHourChart.tsx';
import { overnightEpisodeDay } from './episodeTime.ts';
import { SymptomEpisodes } from './going/SymptomEpisodes.tsx';
import { symptomPath } from './paths.ts';

/** A symptom with its open episode, and its last three episodes. */
export function SymptomCard({ symptom }: { symptom: Symptom }) {
  const now = useNow();
  const today = toIsoDate(now);
  // The server doesn't know a symptom that is still being added. Without a uuid no episodes are
  // requested, and the room below must not wait for them.
  const uuid = isUnsaved(symptom.uuid) ? undefined : symptom.uuid;
  const year = useSymptomEpisodes(uuid, addDays(today, -365), today);
  const remedies = useSymptomRemedies(uuid);
  const uses = useRemedyUses(uuid);

  const [open] = symptom.open_episodes;
  const recent = year.data?.episodes.slice(0, 3) ?? [];
  // An episode that has just started may not be in the year's answer yet, so it is put in front:
  // the chart can then have four episodes. `slice` has made a copy, so the cached answer stays as
  // it is.
  if (open && !recent.some(({ uuid }) => uuid === open.uuid)) recent.unshift(open);
  // From then on its row has today's controls instead of the chart.
  const isLong = open && overnightEpisodeDay(open.started_at, now) !== null;
  // The guess of 102 is the height of a compact chart with three rows: 3 × 26 + 24.
  return (
    <HealthCard
      kind="episode"
      name={symptom.name}
      href={symptomPath(symptom)}
      icon={<AppIcon icon={symptom.icon} fallback="icon:activity" size="xs" />}
    >
      <SymptomEpisodes symptom={symptom} />
      <KeptRoom
        name={`Episodes of ${symptom.uuid}`}
        isWaiting={uuid !== undefined && !year.data}
        guess={isLong ? 0 : 102}
      >
        {recent.length > 0 && !isLong && (
          <EpisodesByHourChart
            compact
            episodes={recent}
            uses={uses.data}
            remedies={remedies.data}
          />
        )}
      </KeptRoom>
      {(year.isError || remedies.isError || uses.isError) && (
        <ReadFailure>Could not load recent episodes.</ReadFailure>
      )}
    </HealthCard>
  );
}
