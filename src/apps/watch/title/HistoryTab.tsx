/*
 * Lists the recorded viewings of a title and lets the user log another. `HistoryTab` owns the
 * form's state and passes it to `ViewingForm`, which exists only while it is open, so closing it
 * doesn't lose the draft. The draft holds plain strings. They are checked while typing and become
 * numbers or null only when the form is submitted.
 */
import { type FormEvent, useState } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { hasTouchScreen } from '#/ui/kit/useDeviceClass.ts';
import { useAddViewing } from '../client.ts';
import {
  formatReleaseDate,
  longestViewingNote,
  mostEpisodes,
  mostSeasons,
  utcToday,
  type Viewing,
  type WatchEntry,
} from '../records.ts';
import text from '../text.module.css';
import styles from './WatchTitlePage.module.css';

export function HistoryTab({ entry }: { entry: WatchEntry }) {
  // Uses the UTC day instead of the default of `useToday`. It is both the preset day and the
  // latest one that the form accepts.
  const today = useToday(utcToday);
  const [isOpen, setOpen] = useState(false);
  // The entry's id is part of the name, so each title has its own draft. Every field except the
  // note is listed in `nextKeeps`.
  const form = useForm(
    { day: today, season: '', episode: '', note: '' },
    {
      keptAs: `new viewing: ${entry.id}`,
      staysOpen: true,
      nextKeeps: ['day', 'season', 'episode'],
    },
  );
  // `toSorted` leaves the entry's own array as it is. The newest day comes first, and viewings of
  // the same day keep their order.
  const viewings = entry.history.toSorted((a, b) => b.watched_on.localeCompare(a.watched_on));

  return (
    <div className={styles.tab}>
      <div className={styles.row}>
        <p className={text.quiet}>
          {viewings.length > 0
            ? `${plural(viewings.length, 'viewing')} recorded`
            : 'No viewings recorded.'}
        </p>
        {!isOpen && (
          <Button variant="ghost" size="sm" onClick={() => setOpen(true)}>
            Log a viewing
          </Button>
        )}
      </div>
      {isOpen && (
        <ViewingForm entry={entry} today={today} form={form} onClose={() => setOpen(false)} />
      )}
      <ul className={styles.viewings}>
        {viewings.map((viewing) => (
          <li key={viewing.id}>
            <time dateTime={viewing.watched_on}>{formatReleaseDate(viewing.watched_on)}</time>
            <span>{partWatched(viewing)}</span>
            {viewing.note && <p className={text.quiet}>{viewing.note}</p>}
          </li>
        ))}
      </ul>
    </div>
  );
}

interface ViewingFormProps {
  entry: WatchEntry;
  today: string;
  form: ReturnType<typeof useForm<Record<'day' | 'season' | 'episode' | 'note', string>>>;
  onClose: () => void;
}

function ViewingForm({ entry, today, form, onClose }: ViewingFormProps) {
  const { draft } = form;
  const recording = useAddViewing(entry, { form });
  const failure = useFailureText(recording, 'Could not record this viewing.');
  // Connects an input to the draft field of the same name by giving it the value and a handler
  // that changes only that field.
  const field = (name: keyof typeof draft) => ({
    value: draft[name],
    onChange: (value: string) => form.change({ [name]: value }),
  });
  // The browser fires the submit event only after its own validation passes, so the season and
  // episode are whole numbers or blank here. Without `preventDefault`, it would reload the page.
  const record = (event: FormEvent) => {
    event.preventDefault();
    recording.mutate(
      {
        watched_on: draft.day,
        season: numberOrNone(draft.season),
        episode: numberOrNone(draft.episode),
        note: draft.note,
      },
      onClose,
    );
  };

  return (
    <form className={styles.tab} aria-label="Log a viewing" onSubmit={record}>
      <div className={styles.viewingFields}>
        <DateInput label="Watched on" required max={today} {...field('day')} />
        <NumberUpTo label="Season (optional)" most={mostSeasons} {...field('season')} />
        <NumberUpTo label="Episode (optional)" most={mostEpisodes} {...field('episode')} />
      </div>
      <TextInput
        autoFocus={!hasTouchScreen()}
        label="Viewing note (optional)"
        maxLength={longestViewingNote}
        {...field('note')}
      />
      <p className={text.quiet}>
        Each save records a viewing, including rewatches. A season and episode also mark that
        episode watched. Set the title status separately.
      </p>
      {failure && <Notice tone="error">{failure}</Notice>}
      <div className={styles.row}>
        <Button type="submit" busy={recording}>
          Record viewing
        </Button>
        <CancelButton form={form} onClose={onClose} />
      </div>
    </form>
  );
}

/**
 * Blank must be handled first, because `Number('')` is 0, and that would record season 0, the
 * specials, instead of no season.
 */
const numberOrNone = (typed: string) => (typed.trim() === '' ? null : Number(typed));

/**
 * Without a season, the viewing counts as the whole title, even if an episode is set. Season 0 is
 * compared with null and so still appears as "Season 0".
 */
const partWatched = ({ season, episode }: Viewing) =>
  season === null
    ? 'Whole title'
    : dotted(`Season ${season}`, episode !== null && `Episode ${episode}`);

interface NumberUpToProps {
  label: string;
  most: number;
  value: string;
  onChange: (typed: string) => void;
}

/** Any other value prevents its form from being submitted. */
function NumberUpTo({ most, ...field }: NumberUpToProps) {
  // Blank passes, as the field is optional and `Number('')` is 0. Signs, decimals and exponents
  // such as "1e3" fail the pattern. With a limit of 10,000, "10000" passes and "10001" doesn't.
  const isValid = /^\s*\d*\s*$/.test(field.value) && Number(field.value) <= most;
  const problem = isValid ? '' : `Enter a whole number from 0 to ${most.toLocaleString('en')}.`;
  // The inline `ref` is a new function on each render, so React calls it again and the box gets
  // the current message. An empty message makes the box valid again.
  return (
    <NumberInput whole {...field} error={!isValid} ref={(box) => box?.setCustomValidity(problem)} />
  );
}
