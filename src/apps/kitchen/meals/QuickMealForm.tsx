/*
 * Creates or edits a quick meal: a name, a note and a list of ingredient rows. `formOf` turns a
 * saved meal into editable texts, and `bodyOf` turns such texts back into data. The save gets the
 * body of the starting values and the body of the draft, so both have the same shape. `Rows` holds
 * no copy of the list: it hands a new list up on every edit, and the form keeps it in the draft.
 */
import { Plus, X } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { Link, useNavigate } from 'react-router';
import { randomId } from '#/platform/randomId.ts';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { takeFreeFocus } from '#/ui/kit/whenDrawn.ts';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { parsePositiveNumber } from '../amounts.ts';
import { IngredientField } from '../catalog/IngredientField.tsx';
import { UnitSelect } from '../fields.tsx';
import { type GroceryUnit, type IngredientId, toGroceryUnit, trimmedOrNull } from '../records.ts';
import { type IngredientNames, useIngredientNames } from '../useIngredientNames.ts';
import { useSaveQuickMeal } from './client.ts';
import styles from './QuickMealForm.module.css';
import type { QuickMeal } from './records.ts';

interface Row {
  key: string;
  /**
   * The uuid of the chosen ingredient, or empty while none is chosen.
   */
  ingredientId: IngredientId;
  /**
   * Kept as typed, so that an unfinished or wrong number stays in the field; it is parsed when
   * checking and sending.
   */
  amount: string;
  unit: GroceryUnit;
}

/**
 * The key is fixed because `formOf` runs on every render, and a random one would make the starting
 * values differ each time. It can't occur twice, since this row is used only when there is no
 * other.
 */
const emptyRow: Row = { key: 'first', ingredientId: '', amount: '', unit: 'g' };
const newRow = (): Row => ({ ...emptyRow, key: randomId() });
/**
 * Keeps one row to type in, also after the last one is removed. It also matters for `canSave`, as
 * `every` would accept an empty list.
 */
const atLeastOne = (rows: Row[]) => (rows.length ? rows : [emptyRow]);

function formOf(meal: QuickMeal | undefined, names: IngredientNames) {
  // The index keeps keys apart when a meal has the same ingredient twice, as in “a 0” and “a 1”.
  // An ingredient whose uuid isn't known gives a row without an ingredient, which the form asks to
  // choose again.
  const rows = (meal?.items ?? []).map(({ ingredient_id, quantity }, index) => ({
    key: `${ingredient_id} ${index}`,
    ingredientId: names.get(ingredient_id)?.uuid ?? '',
    amount: String(quantity.amount ?? ''),
    unit: toGroceryUnit(quantity.unit),
  }));
  return { name: meal?.name ?? '', notes: meal?.notes ?? '', rows: atLeastOne(rows) };
}

/** The data to send. A row without an amount is in it too, so that it can be removed. */
const bodyOf = ({ name, notes, rows }: ReturnType<typeof formOf>) => ({
  name: name.trim(),
  notes: trimmedOrNull(notes),
  items: rows.flatMap(({ ingredientId: id, amount, unit }) =>
    id ? { id, ingredient_id: id, quantity: { amount: parsePositiveNumber(amount), unit } } : [],
  ),
});

export function QuickMealForm({ meal }: { meal?: QuickMeal }) {
  const navigate = useNavigate();
  const names = useIngredientNames();
  const form = useForm(formOf(meal, names), meal ? {} : { keptAs: 'new quick meal' });
  const { draft, from, change } = form;
  // Replaces the form's history entry, so going back from the meals page does not reopen a form
  // that was already saved.
  const leave = () => navigate('/meals', { replace: true });
  const saving = useSaveQuickMeal(meal, { form });
  // Problems stay hidden until the first attempt to save. After that this stays true, so the
  // messages follow the fields as they are corrected.
  const [wasTried, setTried] = useState(false);
  const { rows } = draft;
  // `bodyOf` leaves out rows without an ingredient, so the rows themselves are checked below and
  // not the items here. The name is already trimmed, so one made of spaces counts as missing.
  const body = bodyOf(draft);
  const isComplete = (row: Row) => row.ingredientId && parsePositiveNumber(row.amount);
  const canSave = body.name !== '' && rows.every(isComplete);

  const submit = (event: FormEvent) => {
    event.preventDefault();
    // Comes before the check, because an attempt that is refused is the one that has to show the
    // problems.
    setTried(true);
    // `leave` is handed over as a callback instead of being called here, so leaving the form is up
    // to the save.
    if (canSave) saving.mutate({ from: bodyOf(from), to: body }, leave);
  };

  return (
    <SectionCard label="Quick meal">
      <form className={styles.form} noValidate onSubmit={submit}>
        <SaveFailure saving={saving}>Could not save. Try again.</SaveFailure>
        <div className={forms.formRow}>
          <FormField
            label="Name"
            error={wasTried && !body.name ? 'Give the meal a name.' : undefined}
          >
            <TextInput
              ref={meal ? undefined : takeFreeFocus}
              placeholder="e.g. Yogurt and honey"
              error={wasTried && !body.name}
              value={draft.name}
              onChange={(name) => change({ name })}
            />
          </FormField>
          <FormField label="Note" hint="Optional">
            <TextInput value={draft.notes} onChange={(notes) => change({ notes })} />
          </FormField>
        </div>
        <Rows rows={rows} showsProblems={wasTried} onChange={(rows) => change({ rows })} />
        {meal && rows.some((row) => !row.ingredientId) && (
          <Notice tone="info">Choose the ingredient again for rows left empty.</Notice>
        )}
        {wasTried && !canSave && (
          <Notice tone="error">
            Give the meal a name, and choose an ingredient and an amount in every row.
          </Notice>
        )}
        <div className={forms.formActions}>
          <Button asChild variant="ghost">
            <Link to="/meals" replace onClick={form.discard}>
              Cancel
            </Link>
          </Button>
          <Button type="submit" loading={saving}>
            {meal ? 'Save changes' : 'Save quick meal'}
          </Button>
        </div>
      </form>
    </SectionCard>
  );
}

interface RowsProps {
  rows: Row[];
  showsProblems: boolean;
  onChange: (rows: Row[]) => void;
}

function Rows({ rows, showsProblems, onChange }: RowsProps) {
  // The key of the row last added with the button. Just that row takes the focus, not the rows
  // already there when the form opens.
  const [added, setAdded] = useState('');
  // `with` returns a changed copy, so the draft's current array is left as it was.
  const change = (index: number, row: Row) => onChange(rows.with(index, row));
  const add = () => {
    // Kept in a variable because the list and `added` need the same key, and each call of `newRow`
    // makes another one.
    const row = newRow();
    onChange([...rows, row]);
    setAdded(row.key);
  };
  return (
    <fieldset className={styles.rows}>
      <legend>Ingredients</legend>
      {rows.map((row, index) => (
        <div key={row.key} className={styles.row}>
          <IngredientField
            label={`Ingredient ${index + 1}`}
            autoFocus={row.key === added}
            error={showsProblems && !row.ingredientId}
            value={row.ingredientId}
            onChange={(ingredientId, chosen) => {
              // An amount that was already entered refers to the row's current unit.
              const unit = chosen && !row.amount ? toGroceryUnit(chosen.default_unit) : row.unit;
              // Ingredient and unit go up in one change. Two calls would both start from the same
              // `rows`, and the second would undo the first. With 200 g already entered, the row
              // stays in g; with no amount it takes the ingredient's default unit.
              change(index, { ...row, ingredientId, unit });
            }}
          />
          <FormField label="Amount">
            <NumberInput
              error={showsProblems && !parsePositiveNumber(row.amount)}
              value={row.amount}
              onChange={(amount) => change(index, { ...row, amount })}
            />
          </FormField>
          <FormField label="Unit">
            <UnitSelect value={row.unit} onChange={(unit) => change(index, { ...row, unit })} />
          </FormField>
          <IconButton
            className={styles.remove}
            label={`Remove ingredient ${index + 1}`}
            onClick={() => onChange(atLeastOne(rows.toSpliced(index, 1)))}
          >
            <X size={16} aria-hidden="true" />
          </IconButton>
        </div>
      ))}
      <Button variant="ghost" size="sm" className={styles.add} onClick={add}>
        <Plus size={16} aria-hidden="true" />
        Add ingredient
      </Button>
    </fieldset>
  );
}
