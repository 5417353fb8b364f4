/*
 * Loads a symptom and its history for the chosen range, and shows either the whole history or that
 * of one place, depending on the route. The symptom comes first, because its saved range decides
 * which history to ask for. The history then feeds every section, and the same response gives the
 * place its name in the breadcrumbs. Choosing another range changes the request at once and saves
 * the choice for the symptom.
 */
import { MessageCircle } from 'lucide-react';
import { useParams } from 'react-router';
import { ChatPromptLink } from '#/apps/chat/shared/ChatPromptLink.tsx';
import { useDateParam } from '#/ui/frame/dateParam.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { AFrameLater } from '#/ui/page/AFrameLater.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useSymptom } from '../client.ts';
import { LinkRow } from '../LinkRow.tsx';
import { historyPath, trailTo } from '../paths.ts';
import { PlaceThumbnail } from '../places/PlacePicture.tsx';
import look from '../symptoms.module.css';
import { useSaveHistoryRange, useSymptomHistory } from './client.ts';
import { HistoryFigures, type HistoryProps } from './HistoryFigures.tsx';
import { HistoryLengths } from './HistoryLengths.tsx';
import { HistoryTimeline } from './HistoryTimeline.tsx';
import styles from './history.module.css';
import { PlaceHistory } from './PlaceHistory.tsx';
import { historyRanges } from './records.ts';

export function SymptomHistoryRoute() {
  const { symptom: uuid = '', place } = useParams();
  // The key gives each symptom a fresh page. Otherwise a range just chosen for one symptom would
  // still be held by the save and apply to the next.
  return <SymptomHistoryPage key={uuid} uuid={uuid} placeKey={place} />;
}

/**
 * `key` becomes the button's value, which is what `saving.mutate` receives.
 */
const rangeOptions = historyRanges.map(({ key, label }) => ({ value: key, label }));

function SymptomHistoryPage({ uuid, placeKey }: { uuid: string; placeKey: string | undefined }) {
  const symptomRead = useSymptom(uuid);
  const symptom = symptomRead.data;
  const { range, saving } = useSaveHistoryRange(symptom);
  // The uuid is taken from the loaded symptom, not from the route. The path is thus missing until
  // the saved range is known, and no history is asked for with the default range first.
  const historyRead = useSymptomHistory(symptom?.uuid, range, useDateParam(), placeKey);
  const history = historyRead.data;

  // The raw key stands in for the name while the history loads, or if the history doesn't list the
  // place.
  const placeName = history?.places.find(({ key }) => key === placeKey)?.name ?? placeKey;
  // "History" only links back when a place is open, as it is otherwise the current page.
  const steps = placeName
    ? [{ label: 'History', path: historyPath({ uuid }) }, { label: placeName }]
    : [{ label: 'History' }];

  // If a read fails after a history has arrived, the failure is shown above the history still
  // held. The key on the sections mounts them anew for another range or place, so the chart of
  // lengths scrolls to its newest column again.
  return (
    <PageFrame instrument breadcrumbs={[...trailTo(uuid, symptom), ...steps]}>
      <div className={styles.head}>
        <p>{symptom?.name}</p>
        <ChoiceButtons
          label="History range"
          hideLabel
          options={rangeOptions}
          value={range}
          disabled={!symptom}
          onChange={saving.mutate}
        />
      </div>
      <SaveFailure saving={saving}>Could not save history range.</SaveFailure>
      {symptomRead.isError || historyRead.isError ? (
        <ReadFailure isFirst={!history}>Could not load history.</ReadFailure>
      ) : (
        !history && <LoadingLine>Loading history…</LoadingLine>
      )}
      {symptom && history && (
        <div key={`${range} ${placeKey}`} className={styles.sections}>
          {placeKey ? (
            <PlaceHistory history={history} symptom={symptom} placeKey={placeKey} />
          ) : (
            <WholeHistory history={history} symptom={symptom} />
          )}
        </div>
      )}
    </PageFrame>
  );
}

/**
 * The timeline, figures and places come first, and the rest is left to `AFrameLater` so that it
 * doesn't hold them up.
 */
function WholeHistory(props: HistoryProps) {
  return (
    <>
      <HistoryTimeline {...props} />
      <HistoryFigures {...props} />
      <HistoryPlaces {...props} />
      <AFrameLater>
        <HistoryLengths {...props} />
        <HistoryTreatments {...props} />
        <AskChatLinks {...props} />
      </AFrameLater>
    </>
  );
}

/**
 * The key is encoded because it becomes one segment of the path, which a slash in it would split.
 */
function HistoryPlaces({ history, symptom }: HistoryProps) {
  if (history.places.length === 0) return null;
  return (
    <Panel name="Where" framed={false}>
      <div className={look.rows}>
        {history.places.map(({ key, name, count, flare_days }) => (
          <LinkRow
            key={key}
            to={`${historyPath(symptom)}/places/${encodeURIComponent(key)}`}
            start={<PlaceThumbnail placeKey={key} />}
            end={`${count} · ${flare_days} d`}
          >
            {name}
          </LinkRow>
        ))}
      </div>
    </Panel>
  );
}

/**
 * With nothing due, the meter runs from 0 to 1 at value 0, since a `max` of 0 would leave it
 * without a range.
 */
function HistoryTreatments({ history }: HistoryProps) {
  if (history.treatments.length === 0) return null;
  return (
    <Panel name="Treatments" framed={false}>
      {history.treatments.map(({ uuid, name, due, done }) => (
        <div key={uuid} className={styles.treatment}>
          <span>{name}</span>
          <span className={look.quiet}>
            {done} of {due}
          </span>
          <meter aria-label={name} min={0} max={due || 1} value={due ? done : 0} />
        </div>
      ))}
    </Panel>
  );
}

/**
 * Offers links that open a chat with a question already drafted.
 */
function AskChatLinks({ history, symptom }: HistoryProps) {
  const word = symptom.episode_word;
  // The uuid and the dates tell the chat exactly which symptom and period to read.
  const subject = `${symptom.name} (${symptom.uuid}), from ${history.from} to ${history.to}`;
  // Each label maps to its draft and also serves as the React key, so two questions can't share a
  // label.
  const questions = {
    [`Ask about these ${word}s`]: `Help me understand these ${word}s: ${subject}. Read flare_history, including first and latest drawing summaries. Leave photos out.`,
    'Summary for my dermatologist': `Prepare a summary for my dermatologist about ${subject}. Read flare_history, including first and latest drawing summaries. Leave photos out unless I ask to include them.`,
  };
  return (
    <div className={look.rows}>
      {Object.entries(questions).map(([label, draft]) => (
        <ChatPromptLink key={label} text={draft} className={classes(look.row, look.adds)}>
          <MessageCircle size={16} aria-hidden="true" />
          {label}
        </ChatPromptLink>
      ))}
    </div>
  );
}
