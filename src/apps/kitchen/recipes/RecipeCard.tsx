import { BookmarkCheck } from 'lucide-react';
import { memo } from 'react';
import { Link } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { Badge } from '#/ui/kit/Badge.tsx';
import { plural } from '#/ui/kit/plural.ts';
import styles from './RecipesPage.module.css';
import {
  formatCookMinutes,
  type Recipe,
  type RecipeSuggestion,
  recipePage,
  recipeTotalMinutes,
  servingCostText,
} from './records.ts';

export interface RecipeCardProps {
  recipe: Recipe;
  suggestion: RecipeSuggestion | undefined;
  ready: boolean;
}

export const RecipeCard = memo(function RecipeCard({ recipe, suggestion, ready }: RecipeCardProps) {
  const facts = [
    recipe.servings && plural(recipe.servings, 'serving'),
    formatCookMinutes(recipeTotalMinutes(recipe)),
    suggestion?.estimated_cost_per_serving_eur != null && servingCostText(suggestion),
  ];
  return (
    <li className={styles.card} inert={isUnsaved(recipe.id)}>
      <div className={styles.head}>
        <h2>
          <Link to={recipePage(recipe.id)}>{recipe.name}</Link>
        </h2>
        {recipe.is_saved && <BookmarkCheck size={18} role="img" aria-label="Saved" />}
      </div>
      {recipe.creator_name && <p>By {recipe.creator_name}</p>}
      <p>{facts.filter(Boolean).join(' · ')}</p>
      <div className={styles.foot}>
        {ready ? (
          <Badge size="sm" variant="success">
            Ready to cook
          </Badge>
        ) : (
          suggestion && (
            <Badge size="sm" variant="warning">
              Missing {suggestion.missing_count}
            </Badge>
          )
        )}
        {recipe.tags?.slice(0, 3).join(' · ')}
      </div>
    </li>
  );
});
