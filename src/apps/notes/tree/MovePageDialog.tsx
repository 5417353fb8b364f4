/*
 * Lets the user pick a new parent from a list and sends the move when the form is submitted. The
 * choice is kept as a string, in which the empty one means the top level, and becomes null only on
 * its way to the server.
 */
import { useMemo, useState } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { useMoveNote } from '../client.ts';
import { listMoveTargets, noPages } from '../notebook.ts';
import { useNotebook } from '../useNotebook.ts';

/** Moves a page by touch or keyboard. It is open while it is mounted. */
export function MovePageDialog({ id, onClose }: { id: string; onClose: () => void }) {
  const { data: entries = noPages } = useNotebook();
  // Starts at the top level, so submitting without a choice moves the page there.
  const [parentId, setParentId] = useState('');
  const move = useMoveNote();
  // A target named Plans with the path Work reads "Work / Plans"; one without a path shows its
  // name alone.
  const options = useMemo(
    () => [
      { value: '', label: 'Top level' },
      ...listMoveTargets(entries, id).map((page) => ({
        value: page.id,
        label: page.path ? `${page.path} / ${page.name}` : page.name,
      })),
    ],
    [entries, id],
  );
  return (
    <FormDialog
      open
      sheet
      title="Move to…"
      submitLabel="Move"
      saving={move}
      failed="Could not move this page."
      onSubmit={() => move.mutate({ id, parentId: parentId || null }, onClose)}
      onClose={onClose}
    >
      <FormField label="Parent page">
        <Select options={options} value={parentId} onChange={setParentId} />
      </FormField>
    </FormDialog>
  );
}
