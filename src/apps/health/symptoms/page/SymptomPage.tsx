/*
 * Shows one symptom on one selected day. The route supplies the uuid and the day, SymptomPage
 * picks the symptom out of that day's read, and the sections below receive it as a prop while
 * reading their own episodes, remedies and history. Two questions decide the layout: whether the
 * symptom has a map, and whether `isToldByPlaces` holds for it. A section that fails or is still
 * loading does not hold back the others.
 */
import { History, Settings2 } from 'lucide-react';
import { useParams } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { DurationText } from '#/ui/dates/DurationText.tsx';
import { addDays } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { useDateParam } from '#/ui/frame/dateParam.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { capitalised } from '#/ui/kit/texts.ts';
import { AFrameLater } from '#/ui/page/AFrameLater.tsx';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageSummary } from '#/ui/page/PageSummary.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import grid from '#/ui/page/pageGrid.module.css';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { SummaryList } from '#/ui/page/SummaryList.tsx';
import type { Symptom } from '../../records.ts';
import { useSymptomRemedies } from '../../remedies/client.ts';
import { useSymptomDay, useSymptomEpisodes } from '../client.ts';
import { DurationBadge } from '../episode/DurationBadge.tsx';
import { EpisodeSection } from '../episode/EpisodeSection.tsx';
import { thirtyDayFigures } from '../episodeTime.ts';
import { OpenEpisodeRow } from '../going/OpenEpisodeRow.tsx';
import { StartEpisodeButton } from '../going/StartEpisodeButton.tsx';
import { PlacesAndStart } from '../going/SymptomEpisodes.tsx';
import { useSymptomHistory } from '../history/client.ts';
import { historyRanges } from '../history/records.ts';
import { LinkRow } from '../LinkRow.tsx';
import { historyPath, setupPath, trailTo } from '../paths.ts';
import { isToldByPlaces } from '../records.ts';
import look from '../symptoms.module.css';
import { RemediesPanel } from '../treatments/RemediesPanel.tsx';
import { TodaysTreatments } from '../treatments/TodaysTreatments.tsx';
import { EpisodeMonthCalendar } from './EpisodeMonthCalendar.tsx';
import { RecentEpisodes } from './RecentEpisodes.tsx';
import styles from './SymptomPage.module.css';

export function SymptomRoute() {
  const { symptom: uuid = '' } = useParams();
  // A page left open past midnight moves on to the new day.
  useNow();
  const day = useDateParam();
  // The key remounts the whole page when the symptom or the day changes, so that state held below,
  // such as the older blocks in RecentEpisodes, does not carry over.
  return <SymptomPage key={`${uuid} ${day}`} uuid={uuid} day={day} />;
}

function SymptomPage({ uuid, day }: { uuid: string; day: string }) {
  const read = useSymptomDay(day);
  // Undefined while loading, after a failed read and for a uuid that the day's list does not
  // contain. Once the read is no longer pending, the last two are both passed to Loaded as an
  // error, so an unknown uuid does not leave the page loading for good.
  const symptom = read.data?.symptoms.find((one) => one.uuid === uuid);
  // Works before the symptom has loaded, with a general label. The last breadcrumb is passed on
  // without its path, because it stands for this very page.
  const [symptoms, { label, icon }] = trailTo(uuid, symptom);
  return (
    <PageFrame instrument breadcrumbs={[symptoms, { label, icon }]}>
      <Loaded
        read={{ data: symptom, isError: !read.isPending && !symptom, refetch: read.refetch }}
        loading="Loading symptom…"
        failed="Could not load this symptom."
      >
        {(known) => (
          <>
            {!isToldByPlaces(known) && <Summary symptom={known} />}
            <Sections symptom={known} day={day} />
          </>
        )}
      </Loaded>
    </PageFrame>
  );
}

interface DayProps {
  symptom: Symptom;
  day: string;
}

function Summary({ symptom }: { symptom: Symptom }) {
  // Only the first open episode is looked at; `open` is undefined if the list is empty.
  const [open] = symptom.open_episodes;
  // While the open episode is unsaved, the button stays mounted but hidden and disabled:
  // unmounting it would discard its state, and leaving it enabled could start a second episode.
  // Once the episode is saved, the fieldset goes away. An archived symptom gets no button at all.
  return (
    <PageSummary
      summary={open && <DurationBadge episode={open} />}
      actions={
        (!open || isUnsaved(open.uuid)) &&
        !symptom.archived && (
          <fieldset hidden={open !== undefined} disabled={open !== undefined}>
            <StartEpisodeButton symptom={symptom} />
          </fieldset>
        )
      }
    />
  );
}

/** Once a symptom has a map, where something happened matters more than when. */
function Sections({ symptom, day }: DayProps) {
  // With a map, one column holds what is going on now and the links to history and setup. Without
  // one, the recent episodes, the remedies, the calendar and the figures are added in two columns.
  const isMapped = Boolean(symptom.map);
  return (
    <div className={isMapped ? styles.single : `${grid.pageGridMainSide} ${styles.columns}`}>
      <div className={look.column}>
        <Now symptom={symptom} day={day} />
        {!isMapped && (
          <AFrameLater>
            <RecentEpisodes symptom={symptom} day={day} />
            <WhatHelps symptom={symptom} />
          </AFrameLater>
        )}
      </div>
      <AFrameLater>
        <div className={look.column}>
          {!isMapped && <EpisodeMonthCalendar symptomUuid={symptom.uuid} day={day} />}
          {!isMapped && <LastThirtyDays symptom={symptom} day={day} />}
          <div className={look.rows}>
            <SymptomHistoryRows symptom={symptom} day={day} />
            <LinkRow to={setupPath(symptom)} start={<Settings2 size={16} aria-hidden="true" />}>
              Set up {symptom.name}
            </LinkRow>
          </div>
        </div>
      </AFrameLater>
    </div>
  );
}

function Now({ symptom, day }: DayProps) {
  const [open] = symptom.open_episodes;
  // Has to come before the checks below, which know only the first open episode. SymptomPage
  // leaves out Summary under the same condition, so PlacesAndStart takes its place here.
  if (isToldByPlaces(symptom)) {
    return (
      <section aria-label="Now" className={look.column}>
        <PlacesAndStart symptom={symptom} />
        <TodaysTreatments symptomUuid={symptom.uuid} day={day} />
      </section>
    );
  }
  // An unsaved episode is shown as a row only; the full section is mounted once the episode is
  // saved.
  if (open && isUnsaved(open.uuid)) return <OpenEpisodeRow symptom={symptom} episode={open} />;
  // The key gives another episode a fresh section, so nothing entered for the former one is kept
  // in it.
  return open ? (
    <EpisodeSection key={open.uuid} episode={open} symptom={symptom} />
  ) : (
    <p className={look.quiet}>Nothing going</p>
  );
}

/** Hidden next to an episode's own list of remedies, and if there are only treatments. */
function WhatHelps({ symptom }: { symptom: Symptom }) {
  // The hook has to stay above the early return, because React needs the same hooks to run in
  // every render.
  const { data: remedies = [], isFetched } = useSymptomRemedies(symptom.uuid);
  if (symptom.open_episodes.length > 0 && !isToldByPlaces(symptom)) return null;
  // `every` is true for an empty list, so the length check keeps the panel for a symptom without
  // remedies. Two remedies that both have a schedule hide it; if one of them has none, it is
  // shown.
  const isAllPlanned = remedies.length > 0 && remedies.every((remedy) => remedy.schedule);
  return (
    <KeptRoom name="what helps" isWaiting={!isFetched}>
      {!isAllPlanned && (
        <Panel name="What helps" framed={false}>
          <RemediesPanel symptom={symptom} />
        </Panel>
      )}
    </KeptRoom>
  );
}

function LastThirtyDays({ symptom, day }: DayProps) {
  // The same range as the first block of RecentEpisodes: the selected day and the 29 before it.
  const read = useSymptomEpisodes(symptom.uuid, addDays(day, -29), day);
  // Before the data arrives, this works on an empty list. Those figures are not displayed, since
  // the panel below waits for `read.data`.
  const { count, usual, longest, clear } = thirtyDayFigures(read.data?.episodes ?? [], day);
  // Only null turns into a dash; a length of 0 minutes is still shown as a duration.
  const length = (minutes: number | null) =>
    minutes === null ? '—' : <DurationText minutes={minutes} />;
  return (
    <KeptRoom name="last 30 days" isWaiting={!read.data}>
      {read.data && (
        <Panel name="Last 30 days" framed={false}>
          <SummaryList
            items={[
              { label: `${capitalised(symptom.episode_word)}s`, value: count },
              { label: 'Usual length', value: length(usual) },
              { label: 'Longest', value: length(longest) },
              { label: 'Days clear', value: clear },
            ]}
          />
        </Panel>
      )}
    </KeptRoom>
  );
}

function SymptomHistoryRows({ symptom, day }: DayProps) {
  // Falls back to the first range if the symptom's own one is not in the list, so `range` is there
  // for the read and the wording below.
  const range = historyRanges.find(({ key }) => key === symptom.history_range) ?? historyRanges[0];
  const history = useSymptomHistory(symptom.uuid, range.key, day);
  // Undefined until the history has loaded, and then the row says just "History". A count of 0 is
  // a result and has to be told apart from that.
  const count = history.data?.figures.count;
  // For the word "attack", a count of 0 reads "No attacks", 1 reads "1 attack" and 3 reads "3
  // attacks", each followed by the phrase of the range.
  const words = `${symptom.episode_word}${count === 1 ? '' : 's'} ${range.phrase}`;
  return (
    <>
      <LinkRow to={historyPath(symptom)} start={<History size={16} aria-hidden="true" />}>
        <span>
          History
          {count !== undefined && (
            <span className={look.quiet}>{` · ${count || 'No'} ${words}`}</span>
          )}
        </span>
      </LinkRow>
      {history.isError && <ReadFailure>Could not load history.</ReadFailure>}
    </>
  );
}
