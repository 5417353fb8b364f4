/*
 * Shows a symptom's episodes in blocks of 30 days, newest first, each drawn as a chart by hour.
 * The only state is the list of end days of the older blocks: a press of the button adds one,
 * which mounts another block with its own range and its own read. Blocks that are already shown
 * are left as they are.
 */
import { useState } from 'react';
import { addDays, formatDayLabel } from '#/ui/dates/dates.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import type { Symptom } from '../../records.ts';
import { useRemedyUses, useSymptomRemedies } from '../../remedies/client.ts';
import { useSymptomEpisodes } from '../client.ts';
import { EpisodeChartLegend, EpisodesByHourChart } from '../EpisodesByHourChart.tsx';
import look from '../symptoms.module.css';
import styles from './SymptomPage.module.css';

/** The 30 days up to the selected one, and 30 more with each press. */
export function RecentEpisodes({ symptom, day }: { symptom: Symptom; day: string }) {
  // With 30 June selected, the first press adds 31 May and the second 1 May, since each end is 30
  // days before the last one. A new `day` does not clear the list, so the parent has to remount
  // this component, as SymptomRoute does through its key.
  const [olderEnds, setOlderEnds] = useState<string[]>([]);
  // Only the error state of these two reads matters here. ThirtyDays takes their data and ignores
  // their errors, so a failure is told once and not again in each block.
  const uses = useRemedyUses(symptom.uuid);
  const remedies = useSymptomRemedies(symptom.uuid);
  const word = symptom.episode_word;
  return (
    <Panel name="Recent" label={`Recent ${word}s`} framed={false}>
      <ThirtyDays
        symptomUuid={symptom.uuid}
        end={day}
        failed="Could not load episodes."
        empty={`No ${word}s in the last 30 days`}
      />
      <EpisodeChartLegend />
      {(uses.isError || remedies.isError) && (
        <ReadFailure>Could not load what was taken.</ReadFailure>
      )}
      {olderEnds.map((end) => (
        <OlderEpisodesBlock key={end} symptomUuid={symptom.uuid} end={end} />
      ))}
      <Button
        variant="ghost"
        size="sm"
        className={look.atStart}
        onClick={() => setOlderEnds([...olderEnds, addDays(olderEnds.at(-1) ?? day, -30)])}
      >
        Earlier {word}s
      </Button>
    </Panel>
  );
}

interface BlockProps {
  symptomUuid: string;
  end: string;
}

function OlderEpisodesBlock(block: BlockProps) {
  return (
    <>
      <h3 className={styles.period}>
        {formatDayLabel(addDays(block.end, -29))} – {formatDayLabel(block.end)}
      </h3>
      <ThirtyDays
        {...block}
        failed="Could not load older episodes."
        empty="No episodes in this period"
      />
    </>
  );
}

function ThirtyDays({
  symptomUuid,
  end,
  failed,
  empty,
}: BlockProps & { failed: string; empty: string }) {
  // Both ends count, so 29 days back makes 30 days: an end of 30 June starts at 1 June, and the
  // next older block ends on 31 May without overlap.
  const from = addDays(end, -29);
  const read = useSymptomEpisodes(symptomUuid, from, end);
  // May be undefined while loading or after a failure; the chart does not wait for what was taken.
  const uses = useRemedyUses(symptomUuid).data;
  const remedies = useSymptomRemedies(symptomUuid).data;
  return (
    <Loaded read={read} loading="Loading episodes…" failed={failed}>
      {({ episodes }) =>
        episodes.length ? (
          <EpisodesByHourChart
            period={{ from, to: end }}
            episodes={episodes}
            uses={uses}
            remedies={remedies}
          />
        ) : (
          <p className={look.quiet}>{empty}</p>
        )
      }
    </Loaded>
  );
}
