/*
 * Edits a thing through a draft made of text, so half-typed numbers can stay in the fields while
 * the user types. The thing becomes a draft through `draftOfThing`, each field sends its patch to
 * `change`, and `fieldsOf` turns the draft back into the fields to send. Saving passes both the
 * converted starting draft and the converted current one to the mutation, then closes the dialog.
 * The rows of lines live in that same draft, and `LineFields` hands back a whole new array for
 * each change.
 */
import { Plus, X } from 'lucide-react';
import { useState } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useEditThing } from '../client.ts';
import look from '../look.module.css';
import { amountHint } from '../prices.ts';
import type { ShoppingThing, ShoppingThingLine } from '../records.ts';
import styles from './EditThingDialog.module.css';
import { draftOfThing, fieldsOf, quantityOf, type ThingDraft } from './thingDraft.ts';

/**
 * Shown when `quantityOf` gives undefined, for example for a minimum of 5 with a maximum of 3, or
 * for a minimum of 0.
 */
const quantityHint = 'Enter whole numbers from 1, the smaller one first.';

export function EditThingDialog({ thing, onClose }: { thing: ShoppingThing; onClose: () => void }) {
  // The uuid is part of the key, so the drafts of two things have different keys.
  const form = useForm(draftOfThing(thing), {
    keptAs: `thing ${thing.uuid}`,
    texts: ['notLike'],
  });
  const { draft, from, change } = form;
  const edit = useEditThing(thing, { form });
  // Undefined while the title is blank or a number is invalid. That disables submitting, and
  // `onSubmit` checks it again before it saves. A blank title gives no hint, and a bad quantity
  // takes precedence over the amount hint.
  const fields = fieldsOf(draft);
  return (
    <FormDialog
      open
      sheet
      title="Edit"
      submitLabel="Save"
      canSubmit={fields !== undefined}
      hint={draft.title.trim() && (quantityOf(draft) === undefined ? quantityHint : amountHint)}
      saving={edit}
      failed="Could not save."
      onSubmit={() => fields && edit.mutate({ from: fieldsOf(from) ?? {}, to: fields }, onClose)}
      onClose={onClose}
    >
      <FormField label="Name">
        <TextInput
          required
          maxLength={255}
          value={draft.title}
          onChange={(title) => change({ title })}
        />
      </FormField>
      <FormField label="Amount">
        <NumberInput value={draft.amount} onChange={(amount) => change({ amount })} />
      </FormField>
      <div className={styles.quantity}>
        <FormField label="How many">
          <NumberInput whole value={draft.minimum} onChange={(minimum) => change({ minimum })} />
        </FormField>
        <FormField label="Up to">
          <NumberInput whole value={draft.maximum} onChange={(maximum) => change({ maximum })} />
        </FormField>
        <FormField label="Unit">
          <TextInput maxLength={40} value={draft.unit} onChange={(unit) => change({ unit })} />
        </FormField>
      </div>
      <LineFields rows={draft.lines} onChange={(lines) => change({ lines })} />
      <FormField label="Not like">
        <TextArea rows={2} value={draft.notLike} onChange={(notLike) => change({ notLike })} />
      </FormField>
    </FormDialog>
  );
}

type Rows = ThingDraft['lines'];

/**
 * Holds no rows of its own: adding, typing and removing each build a new array for the parent.
 * Rows are addressed by key and not by index, so that removing one keeps the inputs of the others
 * attached to their own lines.
 */
function LineFields({ rows, onChange }: { rows: Rows; onChange: (rows: Rows) => void }) {
  const [addedKey, setAddedKey] = useState<number>();
  const add = () => {
    // New rows go to the end and take the last key plus one, so keys rise down the list and stay
    // unique. Keys 0, 1 and 2 are followed by 3, and an empty list starts at 1.
    const key = (rows.at(-1)?.key ?? 0) + 1;
    // Lets the new row take the focus when it mounts. Nothing is set at first, so opening the
    // dialog moves the focus to none of the existing lines.
    setAddedKey(key);
    onChange([...rows, { key, line: { label: '', value: '', origin: 'you' } }]);
  };
  // `origin` comes after the spreads, so any typing makes the line the user's own. A line that
  // came from "your sizes" then loses that mark in `ThingLines`.
  const type = (key: number, typed: Partial<ShoppingThingLine>) =>
    onChange(
      rows.map((row) =>
        row.key === key ? { key, line: { ...row.line, ...typed, origin: 'you' } } : row,
      ),
    );
  return (
    <div className={look.stack}>
      <div className={look.spread}>
        <h3 className={look.heading}>It must be</h3>
        <IconButton label="Add a line" onClick={add}>
          <Plus size={16} aria-hidden="true" />
        </IconButton>
      </div>
      {rows.map(({ key, line }, index) => (
        <div key={key} className={styles.line}>
          <TextInput
            aria-label={`Line ${index + 1} label`}
            placeholder="e.g. Size"
            autoFocus={key === addedKey}
            maxLength={80}
            value={line.label}
            onChange={(label) => type(key, { label })}
          />
          <TextInput
            aria-label={`Line ${index + 1} value`}
            placeholder="e.g. 41"
            maxLength={1000}
            value={line.value}
            onChange={(value) => type(key, { value })}
          />
          <IconButton
            label={`Remove line ${index + 1}`}
            onClick={() => onChange(rows.filter((row) => row.key !== key))}
          >
            <X size={16} aria-hidden="true" />
          </IconButton>
        </div>
      ))}
    </div>
  );
}
