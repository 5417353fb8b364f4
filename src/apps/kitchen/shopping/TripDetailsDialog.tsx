/*
 * Edits the details of a shopping list, or creates one when no trip is given. The form holds plain
 * text; on submit, both the starting values and the draft are turned into trip details, and the
 * save gets them as a from/to pair. The dialog closes in the callback of the save, and a new list
 * then opens on its own page.
 */
import { useNavigate } from 'react-router';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import forms from '#/ui/kit/forms.module.css';
import { Select } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { trimmedOrNull } from '../records.ts';
import { useSaveTrip } from './client.ts';
import { parseShopKind, type ShoppingTrip, shopKinds, tripPage } from './records.ts';

interface TripDetailsDialogProps {
  /** Undefined for a new list, whose page then opens. */
  trip?: ShoppingTrip;
  onClose: () => void;
}

export function TripDetailsDialog({ trip, onClose }: TripDetailsDialogProps) {
  const navigate = useNavigate();
  // The fields need strings, so a null detail starts as empty text. Only the draft of a new list
  // gets a keptAs name.
  const form = useForm(
    {
      name: trip?.name ?? '',
      kind: trip?.retailer_type ?? '',
      store: trip?.retailer_name ?? '',
      notes: trip?.notes ?? '',
    },
    trip ? {} : { keptAs: 'new shopping list' },
  );
  const { draft, from, change } = form;
  const saving = useSaveTrip(trip?.id, { form });
  // Runs on the starting values as well as on the draft, so both sides of the edit have the same
  // form. A name typed as " Weekly shop " is sent as "Weekly shop", and spaces alone around an
  // unchanged name make no difference between the two. A kind that matches no listed shop becomes
  // null.
  const detailsOf = ({ name, kind, store, notes }: typeof draft) => ({
    name: name.trim(),
    retailer_type: parseShopKind(kind),
    retailer_name: trimmedOrNull(store),
    notes: trimmedOrNull(notes),
  });

  return (
    <FormDialog
      open
      title={trip ? 'Edit list details' : 'New shopping list'}
      description={!trip && 'Add items next. Planned prices count against this month’s budget.'}
      submitLabel={trip ? 'Save details' : 'Create list'}
      canSubmit={draft.name.trim() !== ''}
      saving={saving}
      failed="Could not save the list. Try again."
      onSubmit={() =>
        saving.mutate({ from: detailsOf(from), to: detailsOf(draft) }, (saved) => {
          onClose();
          // The page address needs the id from the answer, so nothing opens if there is no answer.
          // An edited list stays where it is.
          if (!trip && saved) navigate(tripPage(saved.id));
        })
      }
      onClose={onClose}
    >
      <div className={forms.formRow}>
        <FormField label="List name" wide>
          <TextInput
            autoFocus
            placeholder="e.g. Weekly shop"
            value={draft.name}
            onChange={(name) => change({ name })}
          />
        </FormField>
        <FormField label="Kind of shop" hint="Optional">
          <Select
            options={[{ value: '', label: 'Any' }, ...shopKinds]}
            value={draft.kind}
            onChange={(kind) => change({ kind })}
          />
        </FormField>
        <FormField label="Store" hint="Optional">
          <TextInput
            placeholder="e.g. Lidl"
            value={draft.store}
            onChange={(store) => change({ store })}
          />
        </FormField>
        <FormField label="Note" hint="Optional" wide>
          <TextInput value={draft.notes} onChange={(notes) => change({ notes })} />
        </FormField>
      </div>
    </FormDialog>
  );
}
