/*
 * Draws a recipe form's ingredient lines as a list in which one line at a time unfolds into its
 * fields. The lines belong to the caller: an edit, an addition or a removal hands a new array to
 * `onChange`, and the component itself remembers just which line is open. The fields of the open
 * line report partial changes, which are merged into the line at its index. The head of a line
 * tells whether it still needs an ingredient or an amount.
 */
import { ChevronDown } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { plural } from '#/ui/kit/plural.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { useIngredients } from '../catalog/client.ts';
import { IngredientField } from '../catalog/IngredientField.tsx';
import { AmountAndUnit } from '../fields.tsx';
import { toGroceryUnit } from '../records.ts';
import styles from './recipeEditor.module.css';
import { lacksAmount, newRecipeFormLine, type RecipeFormLine } from './recipeForm.ts';

export interface IngredientLinesEditorProps {
  lines: RecipeFormLine[];
  onChange: (lines: RecipeFormLine[]) => void;
}

/** Matches the lines of a recipe to ingredients in the catalogue, with one line open at a time. */
export function IngredientLinesEditor({ lines, onChange }: IngredientLinesEditorProps) {
  // Undefined until the catalogue has been read. Until then a matched line is headed by its
  // imported text, or by its number if it has none.
  const catalogue = useIngredients().data;
  // A key and not an index, so that the same line stays open when the array changes. After the
  // open line is removed, the key matches no line and the list is closed.
  const [openKey, setOpenKey] = useState<string>();
  // Lines added by hand have no `source`, so they aren't counted even while they lack an
  // ingredient. Of two imported lines, one of them matched, and one new empty line, the count is
  // 1.
  const unmatched = lines.filter((line) => line.source && !line.ingredientId).length;
  const add = () => {
    // Created before it is passed on, because its key is needed again to open it.
    const line = newRecipeFormLine();
    onChange([...lines, line]);
    setOpenKey(line.key);
  };

  return (
    <>
      <Text size="sm" color="subtle">
        Match each line to an ingredient from your <Link to="/grocery/catalog">catalog</Link>. Lines
        left unmatched are not saved.
        {unmatched > 0 && ` ${plural(unmatched, 'imported line')} still to match.`}
      </Text>
      {lines.length > 0 && (
        <ul className={styles.lines}>
          {lines.map((line, index) => {
            const label = `Ingredient ${index + 1}`;
            const isOpen = line.key === openKey;
            return (
              <li key={line.key}>
                <button
                  type="button"
                  className={styles.head}
                  aria-expanded={isOpen}
                  onClick={() => setOpenKey(isOpen ? undefined : line.key)}
                >
                  <span className={styles.name}>
                    {catalogue?.find(({ id }) => id === line.ingredientId)?.name ??
                      line.source ??
                      label}
                  </span>
                  <LineState line={line} />
                  <ChevronDown size={16} aria-hidden="true" />
                </button>
                {isOpen && (
                  <LineFields
                    line={line}
                    label={label}
                    onChange={(part) => onChange(lines.with(index, { ...line, ...part }))}
                    onRemove={() => onChange(lines.toSpliced(index, 1))}
                  />
                )}
              </li>
            );
          })}
        </ul>
      )}
      <button type="button" className={forms.linkButton} onClick={add}>
        + Add ingredient
      </button>
    </>
  );
}

function LineState({ line }: { line: RecipeFormLine }) {
  // This has to come first: `lacksAmount` is false for a line without an ingredient, so such a
  // line would otherwise be shown as if it were complete.
  if (!line.ingredientId) return <span className={styles.open}>Unmatched</span>;
  if (lacksAmount(line)) return <span className={styles.open}>Add amount</span>;
  return (
    <span className={styles.amount}>
      {line.amount} {line.unit}
    </span>
  );
}

interface LineFieldsProps {
  line: RecipeFormLine;
  label: string;
  /**
   * Gets just the changed fields. The list spreads them over the line, which keeps its key,
   * `optional` and source.
   */
  onChange: (part: Partial<RecipeFormLine>) => void;
  onRemove: () => void;
}

/**
 * The imported text is repeated here once the line is matched, because the head then shows the
 * catalogue name instead. Choosing an ingredient also switches to its default unit, or keeps the
 * line's unit if there is none, and leaves the typed amount alone.
 */
function LineFields({ line, label, onChange, onRemove }: LineFieldsProps) {
  return (
    <div className={styles.body}>
      {line.source && line.ingredientId && (
        <Text size="sm" color="subtle">
          {line.source}
        </Text>
      )}
      <div className={styles.fields}>
        <IngredientField
          label={label}
          autoFocus={!line.ingredientId}
          value={line.ingredientId}
          onChange={(ingredientId, chosen) =>
            onChange({ ingredientId, unit: toGroceryUnit(chosen?.default_unit ?? line.unit) })
          }
        />
        <AmountAndUnit
          amount={line.amount}
          unit={line.unit}
          error={lacksAmount(line) ? 'Enter an amount greater than zero.' : undefined}
          onChange={onChange}
        />
      </div>
      <div>
        <Button variant="ghost" size="sm" onClick={onRemove}>
          Remove ingredient
        </Button>
      </div>
    </div>
  );
}
