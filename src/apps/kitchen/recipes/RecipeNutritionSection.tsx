/*
 * Shows a recipe's macros per serving and says when they are incomplete. The section reads its
 * totals by recipe id, independently of the rest of the page, together with the number of
 * ingredients that were counted and the number that could not be. Those two counts decide what is
 * drawn: no covered ingredient turns the amounts into dashes, and a missing one adds an info
 * button whose dialog explains the gap and links to the catalog.
 */
import { Info } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { Dialog, DialogContent, DialogTrigger } from '#/ui/dialogs/Dialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { useRoom } from '#/ui/page/rooms.ts';
import { useRecipeNutrition } from './client.ts';
import styles from './recipe.module.css';

export function RecipeNutritionSection({ recipeId }: { recipeId: string }) {
  const { data } = useRecipeNutrition(recipeId);
  const { height, contents } = useRoom('nutrition');
  // Only `data` is checked, so this empty box stands in while loading and also after a failed
  // read. Its height comes from `useRoom`, whose `contents` ref is attached to the real section
  // further down.
  if (!data) return <div style={{ height }} />;
  const { covered_ingredients: covered, missing_nutrition_ingredients: missing } = data;
  // Calories are whole numbers and the rest keep one decimal, so 12 g of protein reads "12.0". The
  // amounts are computed even if nothing is covered, but a dash then replaces them, because a sum
  // over no ingredients would look like a real zero.
  const macros = [
    ['Calories', Math.round(data.calories_kcal), 'kcal'],
    ['Protein', data.protein_g.toFixed(1), 'g'],
    ['Carbs', data.carbohydrates_g.toFixed(1), 'g'],
    ['Fat', data.fat_g.toFixed(1), 'g'],
  ];
  return (
    <section ref={contents} className={styles.nutrition} aria-label="Nutrition per serving">
      <div>
        <h2>Nutrition per serving</h2>
        {missing > 0 && <IncompleteNutritionInfo covered={covered} missing={missing} />}
      </div>
      <dl>
        {macros.map(([label, amount, unit]) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd>
              {covered ? (
                <>
                  {amount} <span>{unit}</span>
                </>
              ) : (
                '—'
              )}
            </dd>
          </div>
        ))}
      </dl>
    </section>
  );
}

/**
 * Rendered only when `missing` is above 0. The total is the sum of both counts: 3 covered and 2
 * missing read "3 of 5 ingredients".
 */
function IncompleteNutritionInfo({ covered, missing }: { covered: number; missing: number }) {
  const [open, setOpen] = useState(false);
  return (
    <Dialog open={open} onOpenChange={setOpen}>
      <DialogTrigger>
        <IconButton label="About incomplete nutrition totals" title="Incomplete nutrition totals">
          <Info size={16} aria-hidden="true" />
        </IconButton>
      </DialogTrigger>
      <DialogContent
        title="Incomplete nutrition totals"
        description={`Nutrition is missing or cannot be calculated for ${plural(missing, 'ingredient')}.`}
      >
        <div className={forms.formStack}>
          <Text size="sm">
            The macros shown cover {covered} of {covered + missing} ingredients, so they are
            incomplete.
          </Text>
          <Text size="sm">
            Add nutrition for each ingredient in Catalog, using a weight or unit that matches the
            recipe. This is needed before you can log the meal.
          </Text>
          <div className={forms.formActions}>
            <Button asChild>
              <Link to="/grocery/catalog">Open Catalog</Link>
            </Button>
          </div>
        </div>
      </DialogContent>
    </Dialog>
  );
}
