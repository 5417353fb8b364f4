import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { Link } from 'react-router';
import { apiRequest } from '#/api/apiRequest.ts';
import { readData, requestData, useWrite } from '#/api/appData.ts';
import { useQuickChanges } from '#/api/quickChanges.ts';
import type { App } from '#/ui/app/app.ts';
import { lazyService } from '#/ui/app/lazyService.tsx';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';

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
        document.documentElement.dataset.trayService = 'fetched';
        return () => null;
      }),
    ],
  },
};

function DraftPage() {
  const saving = useWrite(
    (text: string) => apiRequest({ url: '/api/v1/draft', method: 'PUT', data: { text } }),
    {
      changes: ['draft'],
      failedAfterLeaving: (text) => ({ message: 'Could not save the draft.', text, key: 'draft' }),
    },
  );
  return (
    <>
      <input aria-label="Draft" onBlur={(event) => saving.mutate(event.target.value)} />
      <WriteFailure write={saving}>Could not save.</WriteFailure>
      <Link to="/jobs">Leave</Link>
    </>
  );
}

function CountPage() {
  const url = '/api/v1/count';
  const { data = 0 } = useQuery({ queryKey: ['count'], queryFn: () => readData<number>(url) });
  const count = useQuickChanges(data, {
    key: ['count'],
    changes: ['count'],
    whole: {
      read: () => readData<number>(url),
      put: (changed) => requestData<number>({ url, method: 'PUT', data: { count: changed } }),
    },
  });
  return (
    <>
      <button type="button" onClick={() => count.change((last) => last + 1)}>
        Count {count.shown}
      </button>
      <WriteFailure write={count}>Could not count.</WriteFailure>
      <Link to="/jobs">Leave</Link>
    </>
  );
}

/** Its write outlives the dialog. */
function RenamePage() {
  const [isOpen, setOpen] = useState(false);
  const renaming = useWrite(() => apiRequest({ url: '/api/v1/draft', method: 'PUT', data: {} }), {
    changes: ['draft'],
  });
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Rename
      </button>
      <FormDialog
        open={isOpen}
        title="Rename it"
        submitLabel="Save"
        write={renaming}
        failed="Could not rename it."
        onSubmit={() => renaming.mutate()}
        onClose={() => setOpen(false)}
      />
    </>
  );
}
