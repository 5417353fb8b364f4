/*
 * Chooses between editing a stored recipe and starting a new one, by whether the route has a
 * recipe id. A stored recipe is loaded first and then turned into the form's initial values. A new
 * one begins with the source picker, unless a draft from before is found, and moves on to the same
 * editor when an import succeeds or the user decides to write it by hand.
 */
import { useEffect, useRef, useState } from 'react';
import { useParams, useSearchParams } from 'react-router';
import { LeftOverText } from '#/ui/fields/LeftOverText.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { isFocusFree } from '#/ui/kit/whenDrawn.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { useRecipeToEdit } from '../recipes/client.ts';
import { type Recipe, recipePage } from '../recipes/records.ts';
import { recipesCrumb, trailBelowRecipe } from '../recipes/trail.ts';
import { RecipeEditor } from './RecipeEditor.tsx';
import { RecipeSourcePicker } from './RecipeSourcePicker.tsx';
import { emptyRecipeForm, importedRecipeToForm, recipeToForm } from './recipeForm.ts';

export function RecipeEditorPage() {
  const { recipeId } = useParams();
  const [params] = useSearchParams();
  // The key makes React build the component anew for another recipe, so that no form state is
  // carried over from the previous one.
  if (recipeId) return <StoredRecipe key={recipeId} id={recipeId} />;
  const link = params.get('import') ?? '';
  // Keyed by the link for the same reason: another import link starts with its own draft. Without
  // the parameter the link is empty and nothing is imported by itself.
  return <NewRecipe key={link} link={link} />;
}

function StoredRecipe({ id }: { id: string }) {
  const read = useRecipeToEdit(id);
  return (
    <PageFrame narrow breadcrumbs={trailBelowRecipe(id, read.data?.name, 'Edit')}>
      <PageHeader back={{ to: recipePage(id), label: 'Back' }} title="Edit recipe" />
      <Loaded read={read} loading="Loading recipe…" failed="This recipe could not be loaded.">
        {(recipe) => <StoredRecipeEditor recipe={recipe} />}
      </Loaded>
    </PageFrame>
  );
}

/**
 * A component of its own because `useForm` needs the recipe for its initial values, and a hook
 * can't be called conditionally after loading.
 */
function StoredRecipeEditor({ recipe }: { recipe: Recipe }) {
  const form = useForm(recipeToForm(recipe), {
    keptAs: `recipe ${recipe.id}`,
    texts: ['description', 'method', 'notes'],
  });
  return (
    <>
      <LeftOverText form={form} />
      <RecipeEditor form={form} recipeId={recipe.id} back={recipePage(recipe.id)} />
    </>
  );
}

/**
 * `readFrom` is part of the draft, so the notice about the source comes back along with a kept
 * draft. `recipeFormToBody` picks its fields by name and leaves this one out.
 */
const newRecipe = {
  ...emptyRecipeForm,
  /** The link it was imported from. */
  readFrom: '',
};

function NewRecipe({ link }: { link: string }) {
  const form = useForm(newRecipe, { keptAs: `new recipe ${link}` });
  const { readFrom } = form.draft;
  // Something that was typed on an earlier visit is there again; otherwise the ways to start are.
  const [isBegun, setBegun] = useState(form.hasMore);
  const heading = useRef<HTMLHeadingElement>(null);
  // Runs when the editor takes the place of the picker, which removes the control that was just
  // used. The heading then gets the focus, unless something else already has it.
  useEffect(() => {
    // An empty one is written from its name on.
    if (isBegun && isFocusFree()) heading.current?.focus();
  }, [isBegun]);

  return (
    <PageFrame narrow breadcrumbs={[recipesCrumb, { label: 'New recipe' }]}>
      <PageHeader
        back={{ to: recipesCrumb.path, label: 'Back' }}
        title="New recipe"
        titleRef={heading}
      />
      {readFrom && (
        <Notice tone="success">
          Read from {readFrom}. Check each field and match the ingredients, then save.
        </Notice>
      )}
      {isBegun ? (
        <RecipeEditor form={form} back={recipesCrumb.path} />
      ) : (
        <RecipeSourcePicker
          linkToImport={link}
          onBlank={() => setBegun(true)}
          onImported={(recipe, source) => {
            // Filled in before the editor appears, because `RecipeEditor` looks at the name once,
            // on its first render, to decide whether that field should take the focus.
            form.change({ ...importedRecipeToForm(recipe), readFrom: source });
            setBegun(true);
          }}
        />
      )}
    </PageFrame>
  );
}
