import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useWrite } from '#/api/appData.ts';
import { onNewest } from '#/api/newest.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';

interface Count {
  count: number;
  revision: number;
}

/** A server that answers late, rejects changes to an old copy, and forgets deleted records. */
let stored: Count | undefined = { count: 0, revision: 1 };
let askedInVain = 0;
const answered = (delay = 50) => new Promise((resolve) => setTimeout(resolve, delay));

async function read(): Promise<Count> {
  await answered();
  if (stored) return stored;
  askedInVain += 1;
  throw new Error('There is no count.');
}

async function save(count: number, revision: number): Promise<void> {
  await answered();
  if (revision !== stored?.revision) throw new Error('The count has changed meanwhile.');
  stored = { count, revision: revision + 1 };
}

const countKey = ['counts', 'one'];

export default function WritesPage() {
  const [isDeleted, setDeleted] = useState(false);
  return (
    <main>
      {isDeleted ? (
        <h1>Deleted, then asked for {askedInVain} times</h1>
      ) : (
        <Counter onDeleted={() => setDeleted(true)} />
      )}
      <Trip />
    </main>
  );
}

function Counter({ onDeleted }: { onDeleted: () => void }) {
  const cache = useQueryClient();
  const adding = useWrite<number>(
    (more) => {
      const { count, revision } = cache.getQueryData<Count>(countKey) ?? { count: 0, revision: 0 };
      return save(count + more, revision);
    },
    { changes: ['counts'], scope: 'one' },
  );
  const deleting = useWrite(
    async () => {
      await answered();
      stored = undefined;
    },
    { changes: ['counts'], deletes: countKey, onSaved: onDeleted },
  );
  return (
    <Loaded
      read={useQuery({ queryKey: countKey, queryFn: read })}
      loading="Loading the count…"
      failed="Could not load the count."
    >
      {({ count }) => (
        <>
          <h1>Count {count}</h1>
          <Button onClick={() => adding.mutate(1)}>Add one</Button>
          <Button onClick={() => deleting.mutate()}>Delete</Button>
          <WriteFailure write={adding}>Could not add one.</WriteFailure>
        </>
      )}
    </Loaded>
  );
}

/** A record that another device changes too. */
let trip = { to: 'Lisbon', with: 'Ada' };

function Trip() {
  const cache = useQueryClient();
  const read = useQuery({ queryKey: ['trip'], queryFn: async () => trip });
  const [isOpen, setOpen] = useState(false);
  const changeElsewhere = async () => {
    trip = { to: 'Porto', with: 'Grace' };
    await cache.invalidateQueries({ queryKey: ['trip'] });
  };
  return (
    <>
      <p>
        To {read.data?.to} with {read.data?.with}
      </p>
      <Button onClick={changeElsewhere}>Change elsewhere</Button>
      <Button onClick={() => setOpen(true)}>Edit</Button>
      {isOpen && read.data && <TripDialog known={read.data} onClose={() => setOpen(false)} />}
    </>
  );
}

function TripDialog({ known, onClose }: { known: typeof trip; onClose: () => void }) {
  const { draft, from, change, forget } = useDraft(known, 'trip');
  const put = async (changed: typeof trip) => {
    await answered(200);
    trip = changed;
  };
  const save = useWrite(onNewest({ read: async () => trip, put }), {
    changes: ['trip'],
    onSaved: () => {
      forget();
      onClose();
    },
  });
  return (
    <FormDialog
      open
      title="Edit the trip"
      submitLabel="Save"
      write={save}
      failed="Could not save the trip."
      onSubmit={() => save.mutate({ from, to: draft })}
      onClose={onClose}
    >
      <FormField label="Where to">
        <TextInput value={draft.to} onChange={(to) => change({ to })} />
      </FormField>
      <FormField label="With whom">
        <TextInput value={draft.with} onChange={(who) => change({ with: who })} />
      </FormField>
    </FormDialog>
  );
}
