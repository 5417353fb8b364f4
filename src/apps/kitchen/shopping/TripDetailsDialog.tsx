import { useNavigate } from 'react-router';
import type { Edit } from '#/api/merging.ts';
import { type DialogWrite, FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import forms from '#/ui/kit/forms.module.css';
import { Select } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { trimmedOrNull } from '../records.ts';
import { useCreateTrip, useUpdateTrip } from './client.ts';
import {
  parseShopKind,
  type ShoppingTrip,
  shopKinds,
  type TripDetails,
  tripPage,
} from './records.ts';

/** Creates a list and opens its page. */
export function NewTripDialog({ onClose }: { onClose: () => void }) {
  const navigate = useNavigate();
  const form = useTripForm();
  const creating = useCreateTrip({
    form,
    onSaved: (_sent, { id }) => {
      onClose();
      navigate(tripPage(id));
    },
  });
  return (
    <TripDetailsDialog
      form={form}
      write={creating}
      onSave={({ to }) => creating.mutate(to)}
      onClose={onClose}
    />
  );
}

export function EditTripDialog({ trip, onClose }: { trip: ShoppingTrip; onClose: () => void }) {
  const form = useTripForm(trip);
  const updating = useUpdateTrip(trip.id, { form, onSaved: onClose });
  return (
    <TripDetailsDialog
      trip={trip}
      form={form}
      write={updating}
      onSave={updating.mutate}
      onClose={onClose}
    />
  );
}

const useTripForm = (trip?: ShoppingTrip) =>
  useForm(
    {
      name: trip?.name ?? '',
      kind: trip?.retailer_type ?? '',
      store: trip?.retailer_name ?? '',
      notes: trip?.notes ?? '',
    },
    trip ? {} : { keptAs: 'new shopping list' },
  );

interface TripDetailsDialogProps {
  trip?: ShoppingTrip;
  form: ReturnType<typeof useTripForm>;
  write: DialogWrite;
  onSave: (edit: Edit<TripDetails>) => void;
  onClose: () => void;
}

function TripDetailsDialog({ trip, form, write, onSave, onClose }: TripDetailsDialogProps) {
  const { draft, from, change } = form;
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
      write={write}
      failed="Could not save the list. Try again."
      onSubmit={() => onSave({ from: detailsOf(from), to: detailsOf(draft) })}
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
