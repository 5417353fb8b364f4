/*
 * Simulates a server within the page: one trip in a module variable, read and written after short
 * delays. TripView loads it through the query cache, and TripDialog edits a draft that is sent as
 * a pair of the old and new record and merged into the newest one. Two buttons in the dialog cause
 * a change from elsewhere and a refused save. All of this state lives as long as the loaded page,
 * so a reload brings the first trip back.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { mergeIntoNewest } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { changeSender, sender } from '#/api/senders.ts';
import { useSave } from '#/api/useSave.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';

const answered = (delay = 50) => new Promise((resolve) => setTimeout(resolve, delay));

/** A record that another device changes too, on a server that answers late. */
let trip: Trip | undefined = { to: 'Lisbon', with: 'Ada', plan: '', bags: [] };
let refusesNext = false;
/**
 * Counts the reads that came after the deletion. It isn't React state: the heading shows the value
 * of the moment it renders.
 */
let askedInVain = 0;

interface Trip {
  to: string;
  with: string;
  plan: string;
  bags: string[];
}

/**
 * Checks for the trip after the delay, so a read that was under way during a deletion fails and is
 * counted too.
 */
async function read(): Promise<Trip> {
  await answered();
  if (trip) return trip;
  askedInVain += 1;
  throw new Error('There is no trip.');
}

async function put(changed: Trip): Promise<void> {
  await answered(200);
  // Takes the flag and clears it before throwing, so that one write fails and the next gets
  // through. A refused write leaves the trip as it was.
  const isRefused = refusesNext;
  refusesNext = false;
  if (isRefused) throw new Error('Refused.');
  trip = changed;
}

/**
 * Gets both read and put because an edit isn't written as it stands. If the form changed Lisbon to
 * Madeira while the stored trip went from Ada to Grace, the result is Madeira with Grace.
 */
const changeTrip = changeSender('sample/change-trip', (edit: Edit<Trip>, memory) =>
  mergeIntoNewest({ read, put }, edit, memory),
);

const deleteTrip = sender('sample/delete-trip', async () => {
  await answered();
  trip = undefined;
});

/**
 * Starts with 'trips', the key that the saves name under changes, so it is among the queries they
 * affect.
 */
const tripKey = ['trips', 'one'];

export default function WritesPage() {
  const [isDeleted, setDeleted] = useState(false);
  return (
    <main>
      {isDeleted ? (
        <h1>Deleted, then asked for {askedInVain} times</h1>
      ) : (
        <TripView onDeleted={() => setDeleted(true)} />
      )}
    </main>
  );
}

function TripView({ onDeleted }: { onDeleted: () => void }) {
  const [isOpen, setOpen] = useState(false);
  // Names the trip's own key under deletes besides the wider one under changes, as refreshing a
  // deleted record would only end in the error of read.
  const deleting = useSave(() => deleteTrip({}), {
    changes: ['trips'],
    deletes: tripKey,
    onSaved: onDeleted,
  });
  return (
    <Loaded
      read={useQuery({ queryKey: tripKey, queryFn: read })}
      loading="Loading the trip…"
      failed="Could not load the trip."
    >
      {(known) => (
        <>
          <h1>
            To {known.to} with {known.with}
          </h1>
          <p>Packed: {known.bags.join()}</p>
          <Button onClick={() => setOpen(true)}>Edit</Button>
          <Button onClick={() => deleting.mutate()}>Delete</Button>
          {isOpen && <TripDialog known={known} onClose={() => setOpen(false)} />}
        </>
      )}
    </Loaded>
  );
}

/**
 * Edits the bags as one text with commas: "Tent,Rope" becomes two bags, and join puts them
 * together again for display.
 */
function TripDialog({ known, onClose }: { known: Trip; onClose: () => void }) {
  const cache = useQueryClient();
  // Only the plan is listed under texts, so only it comes back after a reload; the other fields
  // start from the record.
  const form = useForm(known, { keptAs: 'trip', texts: ['plan'] });
  const { draft, from, change } = form;
  const saving = useSave(changeTrip, { changes: ['trips'], form, onSaved: onClose });
  const changeElsewhere = async () => {
    // Sets the variable directly, past the senders, as another device would. The open form learns
    // of it only through the invalidated query, which reads the trip again and passes it down as
    // known.
    trip = { ...known, to: 'Porto', with: 'Grace' };
    await cache.invalidateQueries({ queryKey: tripKey });
  };
  return (
    <FormDialog
      open
      title="Edit the trip"
      submitLabel="Save"
      saving={saving}
      failed="Could not save the trip."
      onSubmit={() => saving.mutate({ from, to: draft })}
      onClose={onClose}
    >
      <FormField label="Where to">
        <TextInput value={draft.to} onChange={(to) => change({ to })} />
      </FormField>
      <FormField label="With whom">
        <TextInput value={draft.with} onChange={(who) => change({ with: who })} />
      </FormField>
      <FormField label="Plan">
        <TextArea value={draft.plan} onChange={(plan) => change({ plan })} />
      </FormField>
      <FormField label="Bags">
        <TextInput
          value={draft.bags.join()}
          onChange={(typed) => change({ bags: typed.split(',') })}
        />
      </FormField>
      <Button onClick={changeElsewhere}>Change elsewhere</Button>
      <Button
        onClick={() => {
          refusesNext = true;
        }}
      >
        Refuse once
      </Button>
    </FormDialog>
  );
}
