/*
 * Shows the five dialogs that change one batch of stock: taking from it, correcting its amount,
 * moving it, dating it and throwing it away. Each one gets its save from a hook in `client.ts`,
 * gives that to `FormDialog` for display, and passes `onClose` along with the data it sends. The
 * dialogs for amounts and dates work from `useNewestBatch`, since the batch they were opened with
 * can be behind the list. Moving and throwing away use the opened batch as it is.
 */
import { useState } from 'react';
import { dayOfInstant } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import forms from '#/ui/kit/forms.module.css';
import {
  formatGroceryAmount,
  parseNonNegativeNumber,
  parsePositiveNumber,
  takenOf,
} from '../amounts.ts';
import { dayOrNull, describeExpiry } from '../days.ts';
import { type StoragePlace, storagePlaces, trimmedOrNull } from '../records.ts';
import {
  useAdjustBatch,
  useConsumeFromBatch,
  useDiscardBatch,
  useMoveBatch,
  useNewestBatch,
  useStockAsLeft,
  useUpdateExpiry,
} from './client.ts';
import { NoteField } from './NoteField.tsx';
import { placeWord, type StockBatch } from './records.ts';

/**
 * The batch is the one the dialog was opened with, so its amount and date can be older than those
 * in the list.
 */
export interface BatchDialogProps {
  batch: StockBatch;
  onClose: () => void;
}

/**
 * Takes part or all of a batch. "Use all" only fills in the field, so the amount still passes the
 * same checks and needs a submit.
 */
export function UseBatchDialog({ batch, onClose }: BatchDialogProps) {
  // The key contains the batch id, so that an amount typed for one batch isn't kept under the key
  // of another.
  const form = useForm({ typed: '', notes: '' }, { keptAs: `use of ${batch.id}` });
  const { typed, notes } = form.draft;
  // If the list has been read and no longer has the batch, this has an amount of 0, and nothing
  // more can be taken.
  const newest = useNewestBatch(batch);
  // The hook subtracts from the batch it gets to draw what is left, so it needs the newest amount
  // and not the opened one.
  const saving = useConsumeFromBatch(newest, { form });
  // The save already lowers the amount in the list while it is on its way. With 500 g and 400 g
  // typed, the newest amount would be 100 g, and the dialog would complain "Only 100 g left" about
  // its own save.
  const { remaining_quantity } = saving.isPending ? batch : newest;
  // An amount of null means that it isn't known how much is left. There is then no upper limit and
  // no "Use all" button.
  const { amount: remaining, unit } = remaining_quantity;
  // After a failure, the user looks here whether it was recorded: what was read before doesn't tell.
  const { isFetching, isError } = useStockAsLeft();
  // Holds only after a failed save, while the list is read again or if that reading failed too. An
  // ellipsis then stands in for the amount.
  const isOutdated = saving.error && (isFetching || isError);
  const left = isOutdated ? '…' : formatGroceryAmount(remaining_quantity);
  const wanted = parsePositiveNumber(typed);
  // `takenOf` compares the typed amount with the remaining one, and null from it counts as too
  // much. Without a known remainder, the typed amount is taken as it is.
  const amount = wanted !== null && remaining !== null ? takenOf(remaining, wanted) : wanted;
  // Tells too large an amount from an unusable one: both block the submit, but only the first
  // shows an error, so a field that is still empty isn't marked.
  const isTooMuch = wanted !== null && amount === null;

  return (
    <FormDialog
      open
      title={`Use ${batch.ingredient_name}`}
      description={left && `${left} left in this batch.`}
      submitLabel="Use"
      canSubmit={amount !== null}
      saving={saving}
      failed="Could not record this. Try again."
      onSubmit={() =>
        amount !== null && saving.mutate({ amount, notes: trimmedOrNull(notes) }, onClose)
      }
      onClose={onClose}
    >
      <FormField
        label={`Amount used (${unit})`}
        error={isTooMuch ? `Only ${left} left.` : undefined}
      >
        <NumberInput
          autoFocus
          error={isTooMuch}
          value={typed}
          onChange={(typed) => form.change({ typed })}
        />
      </FormField>
      <NoteField value={notes} onChange={(notes) => form.change({ notes })} />
      {remaining !== null && (
        <button
          type="button"
          className={forms.linkButton}
          onClick={() => form.change({ typed: String(remaining) })}
        >
          Use all {left}
        </button>
      )}
    </FormDialog>
  );
}

/**
 * Replaces the amount instead of subtracting from it. Zero is valid here, and `useAdjustBatch`
 * then takes the batch out of the list.
 */
export function CorrectAmountDialog({ batch, onClose }: BatchDialogProps) {
  const newest = useNewestBatch(batch);
  const { amount: remaining, unit } = newest.remaining_quantity;
  // An unknown amount starts as an empty field, since `String(null)` would put the word "null"
  // into it.
  const form = useForm({ amount: String(remaining ?? ''), reason: '' });
  const { draft, change } = form;
  const saving = useAdjustBatch(newest, { form });
  // 0 is a valid amount but also falsy, so the checks below compare with null. A plain truth test
  // would block emptying a batch.
  const amount = parseNonNegativeNumber(draft.amount);

  return (
    <FormDialog
      open
      title={`Correct ${batch.ingredient_name}`}
      description="Set how much is actually left, for example after weighing it."
      submitLabel="Save amount"
      canSubmit={amount !== null}
      saving={saving}
      failed="Could not save the amount. Try again."
      onSubmit={() =>
        amount !== null &&
        saving.mutate({ new_amount: amount, notes: trimmedOrNull(draft.reason) }, onClose)
      }
      onClose={onClose}
    >
      <FormField label={`Amount left (${unit})`}>
        <NumberInput
          autoFocus
          value={draft.amount}
          onChange={(typed) => change({ amount: typed })}
        />
      </FormField>
      <NoteField label="Reason" value={draft.reason} onChange={(reason) => change({ reason })} />
    </FormDialog>
  );
}

/**
 * Offers the places other than the current one, so a batch can't be moved to where it already is.
 */
export function MoveBatchDialog({ batch, onClose }: BatchDialogProps) {
  // The first choice must differ from the current place, or it would be missing from the filtered
  // options: a batch in the freezer starts with the fridge, any other with the freezer.
  const [location, setLocation] = useState<StoragePlace>(
    batch.location === 'freezer' ? 'fridge' : 'freezer',
  );
  const saving = useMoveBatch(batch);
  return (
    <FormDialog
      open
      sheet
      title={`Move ${batch.ingredient_name}`}
      description={`Now in the ${placeWord(batch.location)}.`}
      submitLabel={`Move to ${placeWord(location)}`}
      saving={saving}
      failed="Could not move this food. Try again."
      onSubmit={() => saving.mutate({ location }, onClose)}
      onClose={onClose}
    >
      <ChoiceButtons
        label="New place"
        options={storagePlaces.filter(({ value }) => value !== batch.location)}
        value={location}
        onChange={setLocation}
      />
    </FormDialog>
  );
}

/**
 * Sets or clears the recorded date. An empty field is a valid answer, so there is no `canSubmit`,
 * and the button says "Clear date" instead.
 */
export function UseByDateDialog({ batch, onClose }: BatchDialogProps) {
  // The estimate is only mentioned in the description, and only if no date is recorded.
  const { expires_at: recorded, estimated_expiry_at: estimated } = batch;
  const today = useToday();
  const newest = useNewestBatch(batch);
  // Starts from the recorded date alone. Filling in the estimate would turn it into a recorded
  // date on the next save.
  const form = useForm({ day: newest.expires_at ? dayOfInstant(newest.expires_at) : '' });
  const { draft, change } = form;
  // The edit is made against the newest batch, so that it is compared with the date that the list
  // has now.
  const saving = useUpdateExpiry(newest, { form });
  return (
    <FormDialog
      open
      title={`Use-by date for ${batch.ingredient_name}`}
      description={
        !recorded && estimated
          ? `No date recorded. Based on its usual shelf life: ${describeExpiry(estimated, today).label.toLowerCase()}.`
          : 'The date printed on the pack, or when you plan to use it by.'
      }
      submitLabel={draft.day ? 'Save date' : 'Clear date'}
      saving={saving}
      failed="Could not change the date. Try again."
      onSubmit={() => saving.mutate({ expires_at: dayOrNull(draft.day) }, onClose)}
      onClose={onClose}
    >
      <FormField label="Use by" hint="Leave empty to clear the date.">
        <DateInput value={draft.day} onChange={(day) => change({ day })} />
      </FormField>
    </FormDialog>
  );
}

/**
 * Asks for confirmation only, so it has no fields and sends no values. The whole remainder goes;
 * taking out a part is done in `UseBatchDialog`.
 */
export function ThrowAwayBatchDialog({ batch, onClose }: BatchDialogProps) {
  const saving = useDiscardBatch(batch);
  // Keeps the sentence whole if there is no amount to show: "Removes the remaining amount from
  // stock".
  const left = formatGroceryAmount(batch.remaining_quantity) || 'amount';
  return (
    <FormDialog
      open
      danger
      sheet
      title={`Throw away ${batch.ingredient_name}?`}
      description={`Removes the remaining ${left} from stock and records it as thrown away.`}
      submitLabel="Throw away"
      saving={saving}
      failed="Could not remove this food. Try again."
      onSubmit={() => saving.mutate(undefined, onClose)}
      onClose={onClose}
    />
  );
}
