import { useState } from 'react';
import { parseHttpUrl } from '#/platform/addresses.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useAddOption } from '../client.ts';
import { optionOfLink } from '../records.ts';

export function AddOptionDialog({ thingId, onClose }: { thingId: string; onClose: () => void }) {
  const add = useAddOption(thingId);
  const [typed, setTyped] = useState('');
  const link = parseHttpUrl(typed.trim());
  return (
    <FormDialog
      open
      sheet
      title="Add"
      submitLabel="Add"
      canSubmit={link !== undefined}
      write={add}
      failed="Could not save."
      onSubmit={() => link && add.send(optionOfLink(link), onClose)}
      onClose={onClose}
    >
      <FormField label="Paste a link">
        <TextInput
          type="url"
          placeholder="Paste a link"
          maxLength={2083}
          value={typed}
          onChange={setTyped}
        />
      </FormField>
    </FormDialog>
  );
}
