/*
 * Shows an episode's day, start and end as three values, each opening a popover in which it can be
 * corrected. Closing the popover, submitting the form and picking a day all lead to `close`, which
 * has `changeOf` turn the text into a partial change and passes it to `edit` only if there is one.
 * The fields share the start that was known at first render; the popover state, typed text and
 * save failure belong to one field each. An end may reach `edit` as a bare time of day, because
 * `correctedEnd` returns one for an episode of less than a day.
 */
import { type ReactNode, useState } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { isClockTime, typedWithMinutes, withColon } from '#/ui/dates/clock.ts';
import { formatClockTime, formatDayLabel, toIsoDate } from '#/ui/dates/dates.ts';
import { Popover } from '#/ui/dialogs/Popover.tsx';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import type { Episode } from '../../records.ts';
import { useEditEpisode } from '../client.ts';
import { correctedEnd, instantAt, onDay } from '../episodeTime.ts';
import { EpisodeMonthPicker } from './EpisodeMonthPicker.tsx';
import styles from './EpisodeTimeFields.module.css';

type Field = 'Date' | 'Started' | 'Ended';

/**
 * The day takes over the label "Started", and the clock time beside it gets a no-break space, so
 * its label looks blank without being empty. The popover titles still come from the field names.
 */
const dailyLabels = { Date: 'Started', Started: '\u00a0', Ended: 'Ended' };

export function EpisodeTimeFields({ episode, daily }: { episode: Episode; daily: boolean }) {
  // State keeps the first value, so correcting the start here doesn't change it. `correctedEnd`
  // measures an open episode from it: one entered an hour ago and then dated back a week still
  // counts as an hour long.
  const [knownStart] = useState(episode.started_at);
  return (
    <div className={styles.fields}>
      {(['Date', 'Started', 'Ended'] as const).map((field) => (
        <EpisodeTimeField
          key={field}
          field={field}
          label={daily ? dailyLabels[field] : field}
          episode={episode}
          knownStart={knownStart}
        />
      ))}
    </div>
  );
}

interface EpisodeTimeFieldProps {
  field: Field;
  label: string;
  episode: Episode;
  /** The episode's start when its page was opened. */
  knownStart: string;
}

function EpisodeTimeField({ field, label, knownStart, ...props }: EpisodeTimeFieldProps) {
  const { episode, edit, saving } = useEditEpisode(props.episode);
  const failure = useFailureText(saving, 'Could not save. Try again.');
  const [isOpen, setIsOpen] = useState(false);
  /** The time when it was opened: a later one would take the place of what is being typed over. */
  const [shown, setShown] = useState('');
  /** The text in the input, once the user has changed it. */
  const [typed, setTyped] = useState<string>();
  const name = `Change ${field.toLowerCase()}`;
  // Null for the end of an open episode, in which case `open` fills in the current time.
  const instant = field === 'Ended' ? episode.ended_at : episode.started_at;

  // Closing saves; there is no way to cancel. Undefined means that nothing was typed, while an
  // empty string is how "Still going" removes the end.
  const close = (value: string | undefined) => {
    setIsOpen(false);
    // `changeOf` may also give false or null for "no change", hence the plain truth test below.
    // Days from the month picker pass through `typedWithMinutes` too, so it has to leave them as
    // they are.
    const change =
      value !== undefined && changeOf(field, episode, typedWithMinutes(value), knownStart);
    if (change) edit({ to: change });
  };
  // Clearing the typed text first means that looking at a field saves nothing: an open end may
  // show 14:05, but closing it untouched doesn't end the episode.
  const open = () => {
    setTyped(undefined);
    setShown(formatClockTime(instant ?? Date.now()));
    setIsOpen(true);
  };
  // Stricter than an ordinary close: half a time or an emptied input is dropped, so leaving can't
  // reopen an ended episode.
  useSaveOnLeaving(() => {
    if (isOpen && isClockTime(typedWithMinutes(typed ?? ''))) close(typed);
  });

  return (
    <div className={styles.field}>
      <span className={styles.label}>{label}</span>
      <Popover
        open={isOpen}
        onOpenChange={(wish) => (wish ? open() : close(typed))}
        title={name}
        hideTitle
        trigger={
          <Button variant="ghost" className={styles.value} aria-label={name}>
            {shownValue(field, episode)}
          </Button>
        }
      >
        {field === 'Date' ? (
          <EpisodeMonthPicker date={toIsoDate(episode.started_at)} onChange={close} />
        ) : (
          <form
            className={styles.editor}
            noValidate
            // The input is full: typing replaces its time.
            onFocus={({ target }) => target instanceof HTMLInputElement && target.select()}
            onSubmit={(event) => {
              // Without this, Enter would make the browser submit the form and reload the page.
              event.preventDefault();
              close(typed);
            }}
          >
            <TextInput
              autoFocus
              label={field}
              placeholder="HH:MM"
              inputMode="numeric"
              autoComplete="off"
              maxLength={5}
              value={typed ?? shown}
              onChange={(typed) => setTyped(withColon(typed))}
            />
            {field === 'Ended' && episode.ended_at && (
              <Button variant="ghost" onClick={() => close('')}>
                Still going
              </Button>
            )}
            <Button onClick={() => close(typed)}>Close</Button>
          </form>
        )}
      </Popover>
      {failure && (
        <span role="alert" className={forms.fieldError}>
          {failure}
        </span>
      )}
    </div>
  );
}

function shownValue(field: Field, { started_at, ended_at }: Episode): ReactNode {
  if (field === 'Date') return formatDayLabel(toIsoDate(started_at));
  if (field === 'Started') return formatClockTime(started_at);
  if (!ended_at) return 'going';
  // The end's day is added only if it differs from the start's: 22:00 to 06:00 shows the next day
  // beside 06:00.
  const day = toIsoDate(ended_at);
  return (
    <>
      {formatClockTime(ended_at)}
      {day !== toIsoDate(started_at) && <small> {formatDayLabel(day)}</small>}
    </>
  );
}

/** Undefined for an invalid value, and for the value that the field already has. */
function changeOf(field: Field, episode: Episode, value: string, knownStart: string) {
  const { started_at, ended_at } = episode;
  const day = toIsoDate(started_at);
  if (field === 'Date') return value !== day && { started_at: onDay(started_at, value) };
  // Has to come before the clock time check, which would reject the empty string. For an episode
  // that is already open this gives null, so nothing is saved.
  if (field === 'Ended' && value === '') return ended_at && { ended_at: null };
  const instant = field === 'Started' ? started_at : ended_at;
  // Compares what is shown, in minutes: typing 08:00 over a start of 08:00:30 is no change and
  // keeps the seconds.
  if (!isClockTime(value) || (instant && value === formatClockTime(instant))) return undefined;
  // A start stays on its present day. For an end, 11:15 typed into 08:00 to 10:00 stays "11:15",
  // but 11:00 typed into an episode from 2 to 5 March becomes that instant on 5 March.
  return field === 'Started'
    ? { started_at: instantAt(day, value) }
    : { ended_at: correctedEnd(episode, value, Date.now(), knownStart) };
}
