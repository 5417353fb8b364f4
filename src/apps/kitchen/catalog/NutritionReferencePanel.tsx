/*
 * Switches between a search with its list of matches and a summary of the chosen food, depending
 * on whether the caller passes a selection. The search text and the focus flag live here, while
 * the selection belongs to the caller and changes only through its callbacks. Typed text is
 * trimmed and delayed before it reaches the query, and a pressed match goes back to the caller,
 * which then passes it in as the selection.
 */
import { useState } from 'react';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useDebouncedValue } from '#/ui/fields/useDebouncedValue.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { OutsideLink } from '#/ui/page/OutsideLink.tsx';
import { IngredientIcon } from '../ingredientIcons/IngredientIcon.tsx';
import { useNutritionReferenceSearch } from './client.ts';
import styles from './NutritionReferencePanel.module.css';
import type { ReferenceFood } from './records.ts';

export interface NutritionReferencePanelProps {
  /** The initial search text. */
  name: string;
  selected: ReferenceFood | undefined;
  /**
   * Blocks choosing and clearing a food, but not typing in the search.
   */
  disabled: boolean;
  onSelect: (food: ReferenceFood) => void;
  onClear: () => void;
}

/** Searches for a food in the table of reference values. */
export function NutritionReferencePanel({
  name,
  selected,
  disabled,
  onSelect,
  onClear,
}: NutritionReferencePanelProps) {
  // `name` only seeds this state at mount. As the state sits above the early return, the text is
  // still there when the user goes back from a chosen food.
  const [typed, setTyped] = useState(name);
  const [wasAskedAgain, setAskedAgain] = useState(false);
  // The query waits until typing has paused for 250 ms, and it runs from two characters on. For a
  // single letter there is no request, no message and no list.
  const search = useNutritionReferenceSearch(useDebouncedValue(typed.trim(), 250));
  // Undefined until a response has arrived, which differs from an empty array: only the latter
  // shows the text about no matches.
  const foods = search.data?.items;

  if (selected) {
    // Pressing the button removes it from the page, so the focus would be lost. The flag makes the
    // search box take it when it mounts, and has to be set by then because `autoFocus` acts only
    // at mount.
    const askAgain = () => {
      setAskedAgain(true);
      onClear();
    };
    return (
      <section aria-label="Selected nutrition reference" className={styles.selected}>
        <div className={styles.texts}>
          <strong>{selected.name}</strong>
          <span className={styles.note}>
            ANSES · Ciqual 2025 · Values per 100 g. Save nutrition to apply.
          </span>
        </div>
        <Button autoFocus variant="ghost" size="sm" disabled={disabled} onClick={askAgain}>
          Change food
        </Button>
      </section>
    );
  }

  return (
    <section aria-label="European nutrition reference" className={styles.search}>
      <FormField
        label="Find nutrition in Ciqual"
        hint="Search English or French. Choose the matching raw or cooked food. Values are per 100 g."
      >
        <TextInput
          type="search"
          placeholder="Try butter, lentil or beurre"
          autoFocus={wasAskedAgain}
          value={typed}
          onChange={setTyped}
          // The search also reappears when a value is typed, and must not take the focus then.
          onFocus={() => setAskedAgain(false)}
          // Enter would submit the surrounding form.
          onKeyDown={(event) => event.key === 'Enter' && event.preventDefault()}
        />
      </FormField>
      <p role="status" className={styles.note}>
        {search.isLoading && 'Searching foods…'}
        {search.isLoadingError && 'Could not load the reference. You can still enter values below.'}
        {foods?.length === 0 && 'No matching foods. Try a simpler English or French name.'}
      </p>
      {foods?.[0] && (
        <ul aria-label="Matching foods" className={styles.foods}>
          {foods.map((food) => (
            <li key={food.code}>
              <FoodButton food={food} disabled={disabled} onPress={() => onSelect(food)} />
            </li>
          ))}
        </ul>
      )}
      <p className={styles.note}>
        <OutsideLink href="https://doi.org/10.57745/RDMHWY">ANSES · Ciqual 2025</OutsideLink> ·
        3,484 foods ·{' '}
        <OutsideLink href="https://www.etalab.gouv.fr/licence-ouverte-open-licence/">
          Open Licence 2.0
        </OutsideLink>
      </p>
    </section>
  );
}

/**
 * An incomplete food stays visible with a note but can't be pressed, so its gaps never reach the
 * form. The explicit button type matters, because a button inside a form submits it by default.
 */
function FoodButton(props: { food: ReferenceFood; disabled: boolean; onPress: () => void }) {
  const { name, complete, calories, protein, carbohydrates, fat } = props.food;
  return (
    <button
      type="button"
      className={styles.food}
      aria-label={`Use ${name}`}
      disabled={props.disabled || !complete}
      onClick={props.onPress}
    >
      <IngredientIcon name={name} compact />
      <span className={styles.texts}>
        {name}
        <span className={styles.note}>
          {complete
            ? `${calories} kcal · P ${protein} · C ${carbohydrates} · F ${fat} g`
            : 'Some macros are missing, traces or less-than values'}
        </span>
      </span>
    </button>
  );
}
