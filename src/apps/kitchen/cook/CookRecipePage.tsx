/*
 * Loads a recipe and the check of its stock, and shows the cooking steps above the finishing form
 * once both have had their first result. The recipe must arrive, but a failed check doesn't block
 * the page: the steps then appear without stock details, and the finishing form reports the
 * failure itself.
 */
import { useParams } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { BackLink } from '#/ui/page/BackLink.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { unreadText } from '../client.ts';
import { useRecipe, useRecipeCookability } from '../recipes/client.ts';
import { recipeMissing, recipePage } from '../recipes/records.ts';
import { recipesCrumb, trailBelowRecipe } from '../recipes/trail.ts';
import { CookingSteps } from './CookingSteps.tsx';
import { FinishCooking } from './FinishCooking.tsx';

/**
 * Used for both waits, first for the recipe and then for the stock check, so the text doesn't
 * change in between.
 */
const loading = 'Getting the recipe ready…';

/** Shows the method step by step, and then the form for finishing. */
export function CookRecipePage() {
  const { recipeId = '' } = useParams();
  const read = useRecipe(recipeId);
  const check = useRecipeCookability(recipeId);
  // Only while the first check is loading: a retry after a failure must not lose the current step.
  const isChecking = !check.data && !check.isFetched;

  // The key remounts the page when the address moves to another recipe, so a step reached in one
  // recipe doesn't carry over to the next.
  return (
    <PageFrame
      key={recipeId}
      narrow
      breadcrumbs={trailBelowRecipe(recipeId, read.data?.name, 'Cook')}
    >
      {read.isLoadingError && <BackLink to={recipesCrumb.path}>Recipes</BackLink>}
      <Loaded read={read} loading={loading} failed={unreadText(recipeMissing, read)}>
        {(recipe) =>
          isChecking ? (
            <LoadingLine>{loading}</LoadingLine>
          ) : (
            <>
              <PageHeader
                back={{ to: recipePage(recipe.id), label: 'Back to recipe' }}
                eyebrow="Cooking"
                title={recipe.name}
              />
              <CookingSteps recipe={recipe} cookability={check.data} />
              <FinishCooking recipe={recipe} />
            </>
          )
        }
      </Loaded>
    </PageFrame>
  );
}
