import type { Breadcrumb } from '#/ui/frame/breadcrumbs.tsx';
import { recipePage } from './records.ts';

export const recipesCrumb = { label: 'Recipes', path: '/grocery/recipes' };

/** The breadcrumbs for a screen below a recipe's page. */
export function trailBelowRecipe(
  id: string,
  name: string | undefined,
  label: string,
): Breadcrumb[] {
  return [recipesCrumb, { label: name ?? 'Recipe', path: recipePage(id) }, { label }];
}
