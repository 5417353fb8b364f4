/*
 * Edits the ordered list of places in the profile. The list is stored as a whole, so adding,
 * moving, removing and typing in a field all become an edit from the present rows to the full new
 * list, built by placesEdit. PlacesEditor owns the rows and the add form, and Place draws one row
 * and reports moves and removal back by callback. The rows carry ids made on this side, which
 * drags, moves and React keys rely on.
 */
import { type FormEvent, useRef, useState } from 'react';
import type { Edit } from '#/api/merging.ts';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { dragSource, useDropTarget } from '#/ui/gestures/dragAndDrop.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { moved } from '#/ui/kit/moved.ts';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import { useAtRest } from '#/ui/page/rest.ts';
import { AutosaveField } from '../AutosaveField.tsx';
import { changeProfile, useJobsProfile, useProfileChanges } from '../client.ts';
import { SaveFailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import type { JobPlace } from '../records.ts';
import styles from './LookingFor.module.css';
import { directions } from './order.ts';
import { type PlaceRow, placesEdit, usePlaceRows } from './placeRows.ts';

export function PlacesEditor() {
  // Read here, and not by the page: so the next place that is typed finds the last one, also on a slow device.
  const rows = usePlaceRows(useJobsProfile().data?.places ?? []);
  // Moves and removals go through this one and additions through the one tied to the form, so
  // adding works with the form's draft while the others don't touch it. Both report to the same
  // failure line.
  const changing = useProfileChanges();
  const edit = (to: JobPlace[]) => changing.mutate(placesEdit(rows, to));
  // The first and the last have fewer buttons, and a longer name may need one more line of them.
  const { atRest, area } = useAtRest(rows);
  const form = useForm({ name: '' }, { keptAs: 'new job place', staysOpen: true });
  const adding = useProfileChanges(form);
  const name = form.draft.name.trim();
  const box = useRef<HTMLInputElement>(null);

  // The name is checked here as well as on the button, so blank text or spaces add nothing.
  const add = (event: FormEvent) => {
    event.preventDefault();
    if (!name) return;
    // The button gets disabled when the name is cleared, and the next one in focus order removes a place.
    box.current?.focus();
    // A name that is already listed, compared exactly after trimming, is not added twice. The edit
    // is still sent, with the same rows on both sides, so the submit takes the same path as for a
    // new name.
    const isListed = rows.some((row) => row.name === name);
    adding.mutate(placesEdit(rows, isListed ? rows : [...rows, { name, note: '' }]));
  };
  // Ids are turned into positions against the current rows. With A, B and C listed, dropping A on
  // C calls moved with 0 and 2; the buttons come here too, with the id of the neighbour.
  const move = (id: string, onto: string) => {
    const ids = rows.map((row) => row.id);
    edit(moved(rows, ids.indexOf(id), ids.indexOf(onto)));
  };

  return (
    <Panel name="Places">
      <p className={styles.hint}>Drag to order · the first is your first choice.</p>
      <ol ref={area} className={styles.entries}>
        {rows.map((place, index) => (
          <Place
            key={place.id}
            place={place}
            index={index}
            rows={rows}
            atRest={atRest}
            onMove={move}
            onRemove={() => edit(rows.toSpliced(index, 1))}
          />
        ))}
      </ol>
      <form className={styles.addPlace} onSubmit={add}>
        <TextInput
          ref={box}
          label="Add a place"
          value={form.draft.name}
          onChange={(name) => form.change({ name })}
        />
        <div className={styles.buttons}>
          <Button type="submit" variant="secondary" disabled={!name}>
            Add place
          </Button>
          <CancelButton form={form} />
        </div>
      </form>
      <SaveFailureLine saving={[changing, adding]}>
        Could not change places. Try again.
      </SaveFailureLine>
    </Panel>
  );
}

interface PlaceProps {
  place: PlaceRow;
  index: number;
  rows: PlaceRow[];
  /** The same before the user began to press or to type. */
  atRest: PlaceRow[];
  onMove: (id: string, onto: string) => void;
  onRemove: () => void;
}

/**
 * One type for all places, unlike flags and rules, as a place has no kind that limits where it may
 * go.
 */
const type = 'application/x-job-place';
const quiet = { variant: 'ghost', size: 'sm', className: look.wraps } as const;

/**
 * One place, with its two fields and its buttons. The row uses live data for what it saves and the
 * rows at rest for what it says on its buttons, so that labels don't change under the user while a
 * name is typed.
 */
function Place({ place, index, rows, atRest, onMove, onRemove }: PlaceProps) {
  const { id, name, note } = place;
  // This is -1 for a place that wasn't there at rest. The lookup below then finds nothing, and the
  // current name is used.
  const placeAtRest = atRest.findIndex((row) => row.id === id);
  const nameAtRest = atRest[placeAtRest]?.name ?? name;
  // Named by id and not by position, so a place that moves keeps the record name it had.
  const record = {
    name: `place ${id}`,
    fields: { name, note },
    // A field's edit covers just this place, but what is stored is the list, so both sides are
    // widened to it. Renaming B to C in the list A, B gives from A, B and to A, C. rows.with
    // returns a copy, which leaves the shared rows untouched.
    callOf: ({ from, to }: Edit<Partial<JobPlace>>) => {
      const withPlace = (part: Partial<JobPlace>) => rows.with(index, { ...place, ...part });
      return changeProfile(placesEdit(withPlace(from), withPlace(to)));
    },
  };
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
        <AutosaveField label={`Place ${index + 1}`} record={record} field="name" />
        <AutosaveField label={`Note for ${nameAtRest}`} record={record} field="note" />
      </div>
      <div className={styles.buttons}>
        {directions.map(([word, step]) => {
          // Above the first row this reads position -1 and below the last one past the end; both
          // give undefined.
          const neighbour = rows[index + step];
          // The check for a found place matters: with -1 and a step down, the sum is 0, and the
          // first row would pass for a neighbour.
          const hadNeighbour = placeAtRest >= 0 && atRest[placeAtRest + step] !== undefined;
          // A button stays while there is a neighbour now or there was one at rest, so the row
          // doesn't shift under the pointer. With no neighbour now it does nothing, and
          // aria-disabled, unlike disabled, lets it keep the focus.
          return (
            (neighbour || hadNeighbour) && (
              <Button
                key={word}
                {...quiet}
                aria-disabled={!neighbour}
                onClick={() => neighbour && onMove(id, neighbour.id)}
              >
                Move {nameAtRest} {word}
              </Button>
            )
          );
        })}
        <Button {...quiet} onClick={onRemove}>
          Remove {nameAtRest}
        </Button>
      </div>
    </li>
  );
}
