/*
 * Lays out one episode for editing: its times, drawings, severity, treatments, tags and note.
 * Ratings, tags and ending go through the `edit` of one `useEditEpisode`, share its failure
 * message, and show up in the episode it returns; the note has its own save and status. Whether
 * the episode is still open decides what is offered, such as today's treatments and the button
 * that ends it. The lower half is put off by a frame.
 */
import { toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { FormField } from '#/ui/fields/FormField.tsx';
import { SavingStatus } from '#/ui/fields/SavingStatus.tsx';
import { useSelfSaving } from '#/ui/fields/useSelfSaving.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { endingField } from '#/ui/kit/endingField.ts';
import forms from '#/ui/kit/forms.module.css';
import { AFrameLater } from '#/ui/page/AFrameLater.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import type { Episode, Symptom, TagGroup } from '../../records.ts';
import { useEditEpisode, useSaveNote } from '../client.ts';
import { EpisodeDrawings } from '../drawing/EpisodeDrawings.tsx';
import { episodeDay, lastReadingToday, nowWithin } from '../episodeTime.ts';
import { IntensitySlider } from '../going/IntensitySlider.tsx';
import { WorstReadingBars } from '../going/WorstReadingBars.tsx';
import { intensityWord, isDaily, isToldByPlaces, labelsOf, needsPlace } from '../records.ts';
import look from '../symptoms.module.css';
import { RemediesPanel } from '../treatments/RemediesPanel.tsx';
import { TodaysTreatments } from '../treatments/TodaysTreatments.tsx';
import styles from './EpisodeSection.module.css';
import { EpisodeTimeFields } from './EpisodeTimeFields.tsx';
import { SeverityChart } from './SeverityChart.tsx';
import { TagGroupField } from './TagGroupField.tsx';

interface EpisodeProps {
  episode: Episode;
  symptom: Symptom;
}

/** All details of one episode, each edited in place. Use the episode's uuid as its `key`. */
export function EpisodeSection({ episode: given, symptom }: EpisodeProps) {
  // The edited episode takes over the name `episode`, and the parts below build on it. The time
  // fields are the exception: they get the one that was passed in.
  const { episode, edit, saving } = useEditEpisode(given);
  // Derived from the running clock, so a page left open past midnight moves on to the new day.
  const today = toIsoDate(useNow());
  const isOpen = episode.ended_at === null;
  return (
    <section aria-label={`${symptom.name} ${symptom.episode_word}`} className={look.column}>
      <EpisodeTimeFields episode={given} daily={isDaily(symptom)} />
      {isToldByPlaces(symptom) && <EpisodeDrawings episode={episode} symptom={symptom} />}
      <HowBad
        episode={episode}
        symptom={symptom}
        onRate={(intensity) => edit({ to: { intensity, pressed: Date.now() } })}
      />
      {isOpen && (
        <TodaysTreatments symptomUuid={symptom.uuid} day={today} episodeUuid={episode.uuid} />
      )}
      <AFrameLater>
        <Panel name={isOpen ? 'What you’ve taken' : 'What you took'} framed={false}>
          <RemediesPanel symptom={symptom} episode={episode} />
        </Panel>
        {groupsOf(episode, symptom).map((group) => (
          <TagGroupField
            key={group.uuid}
            group={group}
            values={labelsOf(episode, group.uuid)}
            onChange={(to) => edit({ group: { group_uuid: group.uuid, name: group.name }, to })}
          />
        ))}
        <Note uuid={episode.uuid} note={episode.details.note} />
        {isOpen && (
          <Button {...endingField(() => edit({ to: { ended_at: nowWithin(episode) } }))}>
            It's over
          </Button>
        )}
      </AFrameLater>
      <HealthSaveFailure saving={saving} stays />
    </section>
  );
}

/**
 * Shows how severe the episode was and, while it is open, a slider to rate it. Once it is over,
 * the worst rating is given as a heading instead.
 */
function HowBad({ episode, symptom, onRate }: EpisodeProps & { onRate(intensity: number): void }) {
  const now = useNow();
  // Decides three things together: bars or a chart, whether the slider asks about today or now,
  // and which value it starts from. An episode counted in days shows the last reading of today,
  // another one its current intensity.
  const countsDays = episodeDay(episode, isDaily(symptom), now) !== null;
  return (
    <div className={look.stack}>
      {episode.ended_at && (
        <h2 className={styles.worst}>
          How bad it got <span>{episode.peak ? intensityWord(episode.peak) : 'not set'}</span>
        </h2>
      )}
      {countsDays ? <WorstReadingBars episode={episode} /> : <SeverityChart episode={episode} />}
      {!episode.ended_at && (
        <IntensitySlider
          symptomName={symptom.name}
          when={countsDays ? 'today' : 'now'}
          value={countsDays ? lastReadingToday(episode, now) : episode.intensity}
          onCommit={onRate}
        />
      )}
    </div>
  );
}

/** Leaves out Where if it was asked at the start. The tags of a removed group stay visible. */
function groupsOf({ details }: Episode, symptom: Symptom): TagGroup[] {
  const { groups, place_group_uuid } = symptom;
  // Looks in all of the symptom's groups, not just those offered below. Otherwise a hidden Where
  // group with a label would come back as a removed one.
  const removed = details.grouped_labels
    .filter(({ group_uuid }) => !groups.some(({ uuid }) => uuid === group_uuid))
    .map(({ group_uuid, name }) => ({ uuid: group_uuid, name, icon: 'icon:target', tags: [] }));
  // With groups A and Where, and labels under A and a deleted X, a symptom that needs a place gets
  // A and X.
  const offered = groups.filter(({ uuid }) => uuid !== place_group_uuid || !needsPlace(symptom));
  return [...offered, ...removed];
}

/** Saved when the field is left, or after a long pause. */
function Note({ uuid, note }: { uuid: string; note: string | null }) {
  const saving = useSaveNote(uuid);
  // An episode without a note has null, while the text field needs a string. The pause is in
  // milliseconds: one minute without typing.
  const { text, change, handlers } = useSelfSaving(note ?? '', saving, { pause: 60_000 });
  return (
    <>
      <FormField label="Note">
        <textarea
          className={forms.textControl}
          rows={2}
          maxLength={2000}
          value={text}
          onChange={(event) => change(event.target.value)}
          {...handlers}
        />
      </FormField>
      <SavingStatus saving={saving} failed="Could not save the note." />
    </>
  );
}
