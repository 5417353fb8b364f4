import { type FormEvent, useRef, useState } from 'react';
import { afterSaving, rememberDrafts } from '#/api/drafts.ts';
import { randomId } from '#/platform/randomId.ts';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { dragSource, useDropTarget } from '#/ui/gestures/dragAndDrop.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { moved } from '#/ui/kit/moved.ts';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import { AutosaveField } from '../AutosaveField.tsx';
import { WriteFailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import type { JobPlace, JobsProfile } from '../records.ts';
import styles from './LookingFor.module.css';
import { directions } from './order.ts';
import { type PlaceRow, useSerialSave } from './useSerialSave.ts';

export function PlacesEditor({ profile }: { profile: JobsProfile }) {
  const { rows, edit, write } = useSerialSave(profile);
  const { draft, change, forget } = useDraft({ name: '' }, 'job-place');
  const [adding, setAdding] = useState(false);
  // The panel shows the failure.
  const fail = () => {};
  const box = useRef<HTMLInputElement>(null);

  const add = (event: FormEvent) => {
    event.preventDefault();
    if (adding) return;
    // The button gets disabled when the name is cleared, and the next one in focus order removes a place.
    box.current?.focus();
    setAdding(true);
    const name = draft.name.trim();
    const sent = { name };
    rememberDrafts(sent);
    // The place is in the list already if only the response to the first press was lost.
    edit((all) =>
      all.some((row) => row.name === name) ? all : [...all, { id: randomId(), name, note: '' }],
    )
      .then(() => afterSaving(sent, forget), fail)
      .finally(() => setAdding(false));
  };
  const move = (id: string, onto: string) =>
    edit((all) => {
      const ids = all.map((row) => row.id);
      return moved(all, ids.indexOf(id), ids.indexOf(onto));
    }).catch(fail);

  return (
    <Panel name="Places">
      <p className={styles.hint}>Drag to order · the first is your first choice.</p>
      <ol className={styles.entries}>
        {rows.map((place, index) => (
          <Place
            key={place.id}
            place={place}
            index={index}
            rows={rows}
            onMove={move}
            onChange={(change) =>
              edit((all) => all.map((row) => (row.id === place.id ? { ...row, ...change } : row)))
            }
            onRemove={() => edit((all) => all.filter(({ id }) => id !== place.id)).catch(fail)}
          />
        ))}
      </ol>
      <form className={styles.addPlace} onSubmit={add}>
        <TextInput
          ref={box}
          label="Add a place"
          value={draft.name}
          onChange={(name) => change({ name })}
        />
        <Button type="submit" variant="secondary" disabled={!draft.name.trim()} busy={adding}>
          Add place
        </Button>
      </form>
      <WriteFailureLine write={write}>Could not change places. Try again.</WriteFailureLine>
    </Panel>
  );
}

interface PlaceProps {
  place: PlaceRow;
  index: number;
  rows: PlaceRow[];
  onChange: (change: Partial<JobPlace>) => Promise<unknown>;
  onMove: (id: string, onto: string) => void;
  onRemove: () => void;
}

const type = 'application/x-job-place';
const quiet = { variant: 'ghost', size: 'sm', className: look.wraps } as const;

function Place({ place: { id, name, note }, index, rows, onChange, onMove, onRemove }: PlaceProps) {
  const { over, handlers } = useDropTarget({
    type,
    accepts: (dragged) => dragged !== id,
    onDrop: (dragged) => onMove(dragged, id),
  });
  // In a draggable row, the pointer can't select text in a field.
  const [inField, setInField] = useState(false);
  return (
    <li
      className={classes(styles.place, over && styles.over)}
      onPointerDown={({ target }) => setInField(target instanceof HTMLInputElement)}
      {...dragSource(type, id, !inField)}
      {...handlers}
    >
      <div className={styles.placeFields}>
        <AutosaveField
          record={id}
          label={`Place ${index + 1}`}
          value={name}
          keptAs={`the place ${name}`}
          save={(name) => onChange({ name })}
        />
        <AutosaveField
          record={id}
          label={`Note for ${name}`}
          value={note}
          keptAs={`the note for ${name}`}
          save={(note) => onChange({ note })}
        />
      </div>
      <div className={styles.buttons}>
        {directions.map(([word, step]) => {
          const neighbour = rows[index + step];
          return (
            neighbour && (
              <Button key={word} {...quiet} onClick={() => onMove(id, neighbour.id)}>
                Move {name} {word}
              </Button>
            )
          );
        })}
        <Button {...quiet} onClick={onRemove}>
          Remove {name}
        </Button>
      </div>
    </li>
  );
}
