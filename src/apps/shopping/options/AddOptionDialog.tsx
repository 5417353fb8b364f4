/*
 * Asks for a link and adds it as an option of the thing. What is typed lives in the form's draft,
 * is parsed on every render, and becomes an option only when it is submitted.
 */
import { parseHttpUrl } from '#/platform/addresses.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useAddOption } from '../client.ts';
import { optionOfLink, type ShoppingThing } from '../records.ts';

export function AddOptionDialog({ thing, onClose }: { thing: ShoppingThing; onClose: () => void }) {
  // The key contains the thing's id, so that a link typed for one thing doesn't turn up in the
  // dialog of another.
  const form = useForm({ typed: '' }, { keptAs: `new option of ${thing.uuid}` });
  const add = useAddOption(thing, { form });
  const { typed } = form.draft;
  // Spaces around a pasted link are ignored. Undefined means that it isn't a usable link, and then
  // the form can't be submitted.
  const link = parseHttpUrl(typed.trim());
  return (
    <FormDialog
      open
      sheet
      title="Add"
      submitLabel="Add"
      canSubmit={link !== undefined}
      saving={add}
      failed="Could not save."
      onSubmit={() => link && add.mutate(optionOfLink(link), onClose)}
      onClose={onClose}
    >
      <FormField label="Paste a link">
        <TextInput
          type="url"
          placeholder="Paste a link"
          maxLength={2083}
          value={typed}
          onChange={(pasted) => form.change({ typed: pasted })}
        />
      </FormField>
    </FormDialog>
  );
}
