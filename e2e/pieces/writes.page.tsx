import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useWrite } from '#/api/appData.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';

interface Count {
  count: number;
  revision: number;
}

/** A server that answers late, refuses what builds on an old copy, and forgets what it deleted. */
let stored: Count | undefined = { count: 0, revision: 1 };
let askedInVain = 0;
const answered = () => new Promise((resolve) => setTimeout(resolve, 50));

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
