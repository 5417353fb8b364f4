import { useRef } from 'react';
import { recordSender } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { changesScope, issueUrl, readNewest, storeChange, useIssuesSave } from '../client.ts';
import { formKey } from '../drawing.ts';
import type { Issue, IssueRef, IssueWhen } from '../records.ts';
import { appointmentWhen, partsOfWhen, type WhenParts, whenOfParts } from './reminders.ts';

/** Sends the server's latest date record with what a dialog has changed in it. */
const changeWhen = recordSender(
  'issues/when',
  (issue: Edit<WhenParts> & IssueRef) => ({
    read: async () => partsOfWhen(await readNewest(issue)),
    put: (parts) => ({ url: `${issueUrl(issue)}/when`, method: 'PUT', data: whenOfParts(parts) }),
  }),
  { aboutOf: (issue) => issueUrl(issue) },
);

/** Saves a dialog's part of the date record, at every change. */
export function useSaveWhen({ id, identifier, ...issue }: Issue, what: string) {
  // What the dialog knows: it doesn't take away what was added elsewhere since.
  const known = useRef(appointmentWhen(issue));
  const saving = useIssuesSave(
    ({ from, to }: Edit<IssueWhen>) =>
      changeWhen({ id, identifier, from: partsOfWhen(from), to: partsOfWhen(to) }),
    {
      mutationKey: formKey({ id }),
      scope: changesScope,
      waitsForReads: false,
      // Shown at once, even if the refetch fails or is skipped.
      store: (_answer, { to }, cache) => storeChange(cache, { issue: { id }, patch: to }),
      ifFailed: `Could not save ${what} of ${identifier}.`,
    },
  );
  const { isPending, error, variables } = saving;
  const shown = isPending || error ? variables.to : appointmentWhen(issue);
  const save = (own: Partial<IssueWhen>) => {
    // What has failed is sent again with the next change.
    const from = error ? variables.from : known.current;
    known.current = { ...known.current, ...own };
    saving.mutate({ from, to: known.current });
  };
  return { ...saving, shown, save };
}
