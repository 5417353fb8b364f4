import { Carrot } from 'lucide-react';
import type { ReactNode } from 'react';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { formatAmountWithUnit, formatGroceryAmount } from '../amounts.ts';
import { IngredientIcon } from '../ingredientIcons/IngredientIcon.tsx';
import styles from './recipe.module.css';
import { type Cookability, type Recipe, recipeShortfalls, type StockShortfall } from './records.ts';

export interface RecipeIngredientsSectionProps {
  recipe: Recipe;
  cookability: Cookability | undefined;
  /** Shown after the list. */
  children?: ReactNode;
}

/** A recipe's ingredients, each with the amount missing from stock. */
export function RecipeIngredientsSection({
  recipe,
  cookability,
  children,
}: RecipeIngredientsSectionProps) {
  const shortfalls = new Map(recipeShortfalls(cookability).map((one) => [one.ingredient_id, one]));
  return (
    <SectionCard
      title="Ingredients"
      label="Ingredients"
      action={
        !!recipe.servings && <span className={rows.sectionRowMeta}>For {recipe.servings}</span>
      }
    >
      {recipe.ingredients.length ? (
        <ul className={styles.lines}>
          {recipe.ingredients.map((line) => (
            <li key={line.id}>
              <IngredientIcon compact name={line.ingredient_name} />
              <span className={styles.lineName}>
                <span>
                  {line.ingredient_name}
                  {line.optional && <span className={styles.optional}> · optional</span>}
                </span>
                <StockNote shortfall={shortfalls.get(line.ingredient_id)} />
              </span>
              <span className={rows.sectionAmount}>{formatGroceryAmount(line.quantity)}</span>
            </li>
          ))}
        </ul>
      ) : (
        <EmptyState icon={Carrot} title="No ingredients mapped">
          Edit the recipe and match its ingredients to your catalog to track stock and cost.
        </EmptyState>
      )}
      {children}
    </SectionCard>
  );
}

function StockNote({ shortfall }: { shortfall: StockShortfall | undefined }) {
  if (!shortfall) return null;
  const { available, required } = shortfall;
  return (
    <span className={styles.short}>
      {available ? `You have ${formatAmountWithUnit(available, required.unit)}` : 'To buy'}
    </span>
  );
}
