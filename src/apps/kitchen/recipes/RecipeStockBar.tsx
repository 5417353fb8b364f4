/*
 * Sums up the stock check in one line above a recipe's ingredients. The cases are tested in order:
 * no ingredients, no result yet, nothing short, and finally a count of what to buy with a button
 * that opens the shopping dialog. The check is done by the parent, and the only state here is
 * whether that dialog is open.
 */
import { CircleCheck, ShoppingCart } from 'lucide-react';
import { useState } from 'react';
import { useLocation } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { bringOnView } from '#/ui/kit/whenDrawn.ts';
import { AddMissingDialog } from './AddMissingDialog.tsx';
import styles from './recipe.module.css';
import { type Cookability, type Recipe, recipeShortfalls } from './records.ts';

export interface RecipeStockBarProps {
  recipe: Recipe;
  cookability: Cookability | undefined;
  isLoading: boolean;
}

/** Whether the stock is sufficient for a recipe, and a button to shop for the rest. */
export function RecipeStockBar({ recipe, cookability, isLoading }: RecipeStockBarProps) {
  const { hash } = useLocation();
  const [isAdding, setAdding] = useState(false);
  const shortfalls = recipeShortfalls(cookability);
  if (!recipe.ingredients.length) return null;
  // Without a result and no longer loading, this returns `false`, which draws nothing; the page
  // shows the failure message itself.
  if (!cookability) return isLoading && <LoadingLine>Checking your stock…</LoadingLine>;
  if (!shortfalls.length) {
    return (
      <p role="status" className={styles.inStock}>
        <CircleCheck size={16} aria-hidden="true" />
        Everything is in stock
      </p>
    );
  }
  // Links that end in `#missing` point here, and the ref is attached for that hash alone. The
  // count joins absent and insufficient ingredients: 1 and 2 of 8 read "3 of 8 to buy". The dialog
  // is mounted only while open, so each opening starts with fresh state.
  return (
    <div id="missing" ref={hash === '#missing' ? bringOnView : undefined} className={styles.toBuy}>
      {shortfalls.length} of {recipe.ingredients.length} to buy
      <Button size="sm" onClick={() => setAdding(true)}>
        <ShoppingCart size={16} aria-hidden="true" />
        Add to shopping list
      </Button>
      {isAdding && (
        <AddMissingDialog
          recipeId={recipe.id}
          shortfalls={shortfalls}
          onClose={() => setAdding(false)}
        />
      )}
    </div>
  );
}
