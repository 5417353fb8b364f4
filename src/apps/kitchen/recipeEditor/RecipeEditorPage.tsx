import { useEffect, useRef } from 'react';
import { useParams, useSearchParams } from 'react-router';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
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
  return recipeId ? <StoredRecipe key={recipeId} id={recipeId} /> : <NewRecipe />;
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

function StoredRecipeEditor({ recipe }: { recipe: Recipe }) {
  const form = useDraft(recipeToForm(recipe), `recipe ${recipe.id}`);
  return <RecipeEditor form={form} recipeId={recipe.id} back={recipePage(recipe.id)} />;
}

const newRecipe = {
  ...emptyRecipeForm,
  isBegun: false,
  /** The link it was imported from. */
  readFrom: '',
  /** The id of the created recipe, even if some lines still have to be saved. */
  madeAs: '',
};

function NewRecipe() {
  const [params] = useSearchParams();
  const link = params.get('import') ?? '';
  const form = useDraft(newRecipe, `new recipe ${link}`);
  const { isBegun, readFrom, madeAs } = form.draft;
  const forgetOnLeaving = () => {
    // What was typed during the save is kept for the next new recipe, which must not replace this one.
    form.change({ madeAs: '' });
    form.forgetOnLeaving();
  };
  const heading = useRef<HTMLHeadingElement>(null);
  useEffect(() => {
    if (isBegun) heading.current?.focus();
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
        <RecipeEditor
          form={{ ...form, forgetOnLeaving }}
          recipeId={madeAs || undefined}
          onCreated={(id) => form.change({ madeAs: id })}
          back={recipesCrumb.path}
        />
      ) : (
        <RecipeSourcePicker
          linkToImport={link}
          onBlank={() => form.change({ isBegun: true })}
          onImported={(recipe, source) =>
            form.change({ ...importedRecipeToForm(recipe), isBegun: true, readFrom: source })
          }
        />
      )}
    </PageFrame>
  );
}
