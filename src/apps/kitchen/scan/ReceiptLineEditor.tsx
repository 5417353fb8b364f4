/*
 * Edits one line of a receipt, with its entry fields drawn only while the line is ticked. It keeps
 * no copy of the line: a field reports its change with the line number, and the new value comes
 * back through the `line` prop. The two catalogue selects hold back long option lists until they
 * are used.
 */
import { memo, useState } from 'react';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Select, type SelectOption, type SelectProps } from '#/ui/kit/Select.tsx';
import { PlaceSelect, UnitSelect } from '../fields.tsx';
import { type ReceiptReviewLine, receiptLineProblem } from './records.ts';
import styles from './scan.module.css';

/**
 * One object serves all lines of a receipt. It has to stay the same object between renders, or the
 * memoized editors all render again.
 */
export interface LineChoices {
  ingredients: SelectOption[];
  products: SelectOption[];
}

export interface ReceiptLineEditorProps {
  line: ReceiptReviewLine;
  choices: LineChoices;
  showProblem: boolean;
  /**
   * Takes the line number, so that one function can serve every line. The part is merged over the
   * line, so it should hold only what changed.
   */
  onChange: (lineNumber: number, change: Partial<ReceiptReviewLine>) => void;
}

/**
 * `memo` compares the props by identity, so it helps only while the parent reuses untouched lines,
 * `choices` and `onChange`.
 */
export const ReceiptLineEditor = memo(function ReceiptLineEditor(props: ReceiptLineEditorProps) {
  const { line, choices, showProblem, onChange } = props;
  const change = (part: Partial<ReceiptReviewLine>) => onChange(line.lineNumber, part);
  // The text stands at the ingredient field whatever the problem is, while the select itself is
  // marked only when no ingredient is chosen.
  const problem = (showProblem && receiptLineProblem(line)) || undefined;

  // Unticking hides the fields but leaves their values in the line, so they are back when it is
  // ticked again.
  return (
    <article
      className={classes(styles.line, !line.included && styles.leftOut)}
      aria-label={line.text}
    >
      <header className={styles.lineHead}>
        <span className={styles.asRead}>{line.text}</span>
        <Checkbox
          label="Import"
          checked={line.included}
          onChange={(included) => change({ included })}
        />
      </header>
      {line.included && (
        <>
          <div className={styles.choices}>
            <FormField label="Ingredient" error={problem}>
              <CatalogSelect
                options={choices.ingredients}
                error={showProblem && !line.ingredientId}
                value={line.ingredientId}
                onChange={(ingredientId) => change({ ingredientId })}
              />
            </FormField>
            <FormField label="Product" hint="Optional">
              <CatalogSelect
                options={choices.products}
                value={line.productId}
                onChange={(productId) => change({ productId })}
              />
            </FormField>
          </div>
          <div className={styles.lineFields}>
            <FormField label="Quantity">
              <NumberInput value={line.amount} onChange={(amount) => change({ amount })} />
            </FormField>
            <FormField label="Unit">
              <UnitSelect value={line.unit} onChange={(unit) => change({ unit })} />
            </FormField>
            <FormField label="Line cost (€)">
              <NumberInput value={line.cost} onChange={(cost) => change({ cost })} />
            </FormField>
            <FormField label="Kept in">
              <PlaceSelect value={line.location} onChange={(location) => change({ location })} />
            </FormField>
            <FormField label="Use by" hint="Optional">
              <DateInput value={line.useBy} onChange={(useBy) => change({ useBy })} />
            </FormField>
          </div>
        </>
      )}
    </article>
  );
});

/**
 * The blank first option counts too: 99 ingredients make 100 options and are drawn at once, while
 * 100 make 101 and have to wait.
 */
const fewOptions = 100;

/** Long receipts would render a large catalogue dozens of times, so each select adds its options when used. */
function CatalogSelect({ options, ...rest }: SelectProps<string>) {
  // Never goes back to false, so a select that was used once keeps its full list.
  const [isReached, setReached] = useState(false);
  const isWhole = isReached || options.length <= fewOptions;
  // Until then the list holds just the chosen option, which the closed select needs to show its
  // label. Pointer down comes before the list opens, and focus covers the keyboard. Both handlers
  // follow `rest`, so they would replace any that a caller passes.
  return (
    <Select
      {...rest}
      options={isWhole ? options : options.filter(({ value }) => value === rest.value)}
      onPointerDown={() => setReached(true)}
      onFocus={() => setReached(true)}
    />
  );
}
