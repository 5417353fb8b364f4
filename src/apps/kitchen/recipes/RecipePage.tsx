/*
 * Lays out the page of one recipe from two reads: the recipe itself, which the body waits for, and
 * its comparison with the stock, which may arrive later or fail without hiding the recipe. The
 * loaded recipe goes to the header, description, ingredients and method, while the stock result
 * goes to the ingredients section and the stock bar inside it. The nutrition section gets just the
 * id and does its own reading. A notice below the header reports what cook mode passed along.
 */
import { ExternalLink } from 'lucide-react';
import { useParams } from 'react-router';
import { gotNoAnswer } from '#/api/senders.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { useToldOnce } from '#/ui/frame/toldOnce.ts';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { OutsideLink } from '#/ui/page/OutsideLink.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import grid from '#/ui/page/pageGrid.module.css';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { unreadText } from '../client.ts';
import { useRecipe, useRecipeCookability } from './client.ts';
import { RecipeHeader } from './RecipeHeader.tsx';
import { RecipeIngredientsSection } from './RecipeIngredientsSection.tsx';
import { RecipeNutritionSection } from './RecipeNutritionSection.tsx';
import { RecipeStockBar } from './RecipeStockBar.tsx';
import styles from './recipe.module.css';
import { type Cooked, type Recipe, recipeMissing, recipeNotesText } from './records.ts';
import { recipesCrumb } from './trail.ts';

/** A recipe compared to the stock. */
export function RecipePage() {
  const { recipeId = '' } = useParams();
  const read = useRecipe(recipeId);
  // Kept apart from `read`: `check.data` is undefined until the stock is known, and the children
  // have to accept that. If a later refresh fails, the earlier result stays in use and the failure
  // is shown next to it.
  const check = useRecipeCookability(recipeId);

  // The usual header needs a loaded recipe, so a failed first load gets a plain one with a way
  // back. Its title says "not found" only if an answer came, since without one nothing is known
  // about the recipe. The keys with the recipe's id remount the header and the notice when the
  // route moves to another recipe, so that no state carries over.
  return (
    <PageFrame
      narrow={read.isLoadingError}
      breadcrumbs={[recipesCrumb, { label: read.data?.name ?? 'Recipe' }]}
    >
      {read.isLoadingError && (
        <PageHeader
          back={{ to: recipesCrumb.path, label: 'Recipes' }}
          title={gotNoAnswer(read.error) ? 'Recipe' : 'Recipe not found'}
        />
      )}
      <Loaded read={read} loading="Loading recipe…" failed={unreadText(recipeMissing, read)}>
        {(recipe) => (
          <>
            <RecipeHeader key={recipe.id} recipe={recipe} />
            <CookedNotice key={`${recipe.id} cooked`} />
            <About recipe={recipe} />
            <RecipeNutritionSection recipeId={recipe.id} />
            <div className={grid.pageGrid}>
              <RecipeIngredientsSection recipe={recipe} cookability={check.data}>
                <RecipeStockBar
                  recipe={recipe}
                  cookability={check.data}
                  isLoading={check.isPending}
                />
                {check.isError && (
                  <ReadFailure isFirst={!check.data}>
                    Stock could not be checked. Refresh to try again.
                  </ReadFailure>
                )}
              </RecipeIngredientsSection>
              <Method recipe={recipe} />
            </div>
          </>
        )}
      </Loaded>
    </PageFrame>
  );
}

/**
 * The cast is unchecked: the value has to be the `Cooked` object that cook mode puts in the
 * navigation state under this same name.
 */
function CookedNotice() {
  const [cooked] = useToldOnce('cooked');
  return cooked ? <Notice tone="success">{cookedText(cooked as Cooked)}</Notice> : null;
}

/**
 * With both flags set the text is "Cooked. Stock is updated, the meal is logged, and the leftovers
 * are in Stock."; with neither it is "Cooked. Stock is updated."
 */
function cookedText({ logged, leftovers }: Cooked): string {
  const meal = logged ? ', the meal is logged' : '';
  return `Cooked. Stock is updated${meal}${leftovers ? ', and the leftovers are in Stock' : ''}.`;
}

/**
 * Returns nothing if all three parts are absent, so that no empty styled block is left on the
 * page. An empty tag list counts as absent, and `!!` keeps React from printing its length as "0".
 */
function About({ recipe: { description, source_url: source, tags } }: { recipe: Recipe }) {
  if (!description && !source && !tags?.length) return null;
  return (
    <div className={styles.about}>
      {description && <p>{description}</p>}
      {source && (
        <OutsideLink href={source} className={styles.source}>
          Original recipe <ExternalLink size={14} aria-hidden="true" />
        </OutsideLink>
      )}
      {!!tags?.length && <span>{tags.join(' · ')}</span>}
    </div>
  );
}

function Method({ recipe }: { recipe: Recipe }) {
  // Null if the notes held nothing but the ingredient lines appended by an import, in which case
  // the disclosure is left out.
  const notes = recipeNotesText(recipe.notes);
  return (
    <SectionCard title="Method" label="Method">
      {recipe.instructions?.length ? (
        <ol className={styles.method}>
          {recipe.instructions.map((step, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a step is identified by its position.
            <li key={index}>{step}</li>
          ))}
        </ol>
      ) : (
        <p className={rows.sectionEmpty}>
          No method written yet. Edit the recipe to add the steps.
        </p>
      )}
      {notes && (
        <Disclosure summary="Recipe notes">
          <p className={styles.notes}>{notes}</p>
        </Disclosure>
      )}
    </SectionCard>
  );
}
