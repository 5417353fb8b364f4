import { useEffect, useRef } from 'react';
import { useParams, useSearchParams } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { useRecipe } from '../recipes/client.ts';
import { recipePage } from '../recipes/records.ts';
import { recipesCrumb, trailBelowRecipe } from '../recipes/trail.ts';
import { RecipeEditor } from './RecipeEditor.tsx';
import { RecipeSourcePicker } from './RecipeSourcePicker.tsx';
import {
  emptyRecipeForm,
  importedRecipeToForm,
  type RecipeForm,
  recipeToForm,
} from './recipeForm.ts';
import { useKeptState } from './useKeptState.ts';

export function RecipeEditorPage() {
  const { recipeId } = useParams();
  return recipeId ? <StoredRecipe key={recipeId} id={recipeId} /> : <NewRecipe />;
}

function StoredRecipe({ id }: { id: string }) {
  const read = useRecipe(id);
  return (
    <PageFrame narrow breadcrumbs={trailBelowRecipe(id, read.data?.name, 'Edit')}>
      <PageHeader back={{ to: recipePage(id), label: 'Back' }} title="Edit recipe" />
      <Loaded read={read} loading="Loading recipe…" failed="This recipe could not be loaded.">
        {(recipe) => (
          <RecipeEditor start={() => recipeToForm(recipe)} recipe={recipe} back={recipePage(id)} />
        )}
      </Loaded>
    </PageFrame>
  );
}

interface Start {
  form: RecipeForm;
  readFrom?: string;
}

function NewRecipe() {
  const [params] = useSearchParams();
  const [start, setStart] = useKeptState<Start | undefined>('start', () => undefined);
  const heading = useRef<HTMLHeadingElement>(null);
  useEffect(() => {
    if (start) heading.current?.focus();
  }, [start]);

  return (
    <PageFrame narrow breadcrumbs={[recipesCrumb, { label: 'New recipe' }]}>
      <PageHeader
        back={{ to: recipesCrumb.path, label: 'Back' }}
        title="New recipe"
        titleRef={heading}
      />
      {start?.readFrom && (
        <Notice tone="success">
          Read from {start.readFrom}. Check each field and match the ingredients, then save.
        </Notice>
      )}
      {start ? (
        <RecipeEditor start={() => start.form} back={recipesCrumb.path} />
      ) : (
        <RecipeSourcePicker
          linkToImport={params.get('import') ?? ''}
          onBlank={() => setStart({ form: emptyRecipeForm })}
          onImported={(recipe, readFrom) =>
            setStart({ form: importedRecipeToForm(recipe), readFrom })
          }
        />
      )}
    </PageFrame>
  );
}
