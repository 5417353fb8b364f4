/*
 * Pages that save in three ways: a field that saves when it loses focus, a counter that builds
 * each change on the count it shows, and a dialog whose save belongs to the page around it. Draft
 * and rename send to the same endpoint through saveDraft, while the counter reads and writes its
 * own. The links to /jobs make it possible to leave a page while its save is still under way.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Link } from 'react-router';
import { readData } from '#/api/appData.ts';
import { change, request } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { useChanges } from '#/api/useChanges.ts';
import { useSave } from '#/api/useSave.ts';
import type { App } from '#/ui/app/app.ts';
import { lazyService } from '#/ui/app/lazyService.tsx';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';

/** Pages that save to a server, for which the test answers. */
export const saves: App = {
  entries: [],
  routes: [
    { path: 'draft', Component: DraftPage },
    { path: 'count', Component: CountPage },
    { path: 'rename', Component: RenamePage },
  ],
  shell: {
    services: [
      lazyService('desktop', async () => {
        // Leaves data-tray-service="fetched" on the html element once this loader runs, which a
        // test can see although the service itself draws nothing.
        document.documentElement.dataset.trayService = 'fetched';
        return () => null;
      }),
    ],
  },
};

const saveDraft = (data: object) => request({ url: '/api/v1/draft', method: 'PUT', data });

function DraftPage() {
  const saving = useSave((text: string) => saveDraft({ text }), {
    changes: ['draft'],
    ifFailed: 'Could not save the draft.',
    textOf: (text) => text,
  });
  return (
    <>
      <input aria-label="Draft" onBlur={(event) => saving.mutate(event.target.value)} />
      <SaveFailure saving={saving}>Could not save.</SaveFailure>
      <Link to="/jobs">Leave</Link>
    </>
  );
}

interface Count {
  count: number;
}

/**
 * Both ends of an edit come from the shown count: at 4, a press sends from 4 to 5, and once 5 is
 * drawn the next sends from 5 to 6. Until the read has data, the count starts from 0.
 */
function CountPage() {
  const url = '/api/v1/count';
  const read = useQuery({ queryKey: ['count'], queryFn: () => readData<Count>(url) });
  const saving = useChanges<Count, Edit<Count>>(
    read.data ?? { count: 0 },
    (edit) => change({ url, method: 'PUT', ...edit }),
    { of: ['count'], changes: ['count'], draw: (_count, { to }) => to },
  );
  const { count } = saving.shown;
  return (
    <>
      <button
        type="button"
        onClick={() => saving.mutate({ from: { count }, to: { count: count + 1 } })}
      >
        Count {count}
      </button>
      <SaveFailure saving={saving}>Could not count.</SaveFailure>
      <Link to="/jobs">Leave</Link>
    </>
  );
}

/** Its save outlives the dialog. */
function RenamePage() {
  const [isOpen, setOpen] = useState(false);
  // Called in the page, so closing the dialog does not unmount the hook that holds the save.
  const renaming = useSave(() => saveDraft({}), { changes: ['draft'] });
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Rename
      </button>
      <FormDialog
        open={isOpen}
        title="Rename it"
        submitLabel="Save"
        saving={renaming}
        failed="Could not rename it."
        onSubmit={() => renaming.mutate()}
        onClose={() => setOpen(false)}
      />
    </>
  );
}
