/*
 * Serves both creating and editing a quick meal, depending on whether the route has an id. A new
 * meal shows the form at once. A saved one has to wait for the meal and, in most cases, for the
 * ingredient names, because the form turns ingredient ids into its own values through those names.
 */
import { useParams } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { useAreIngredientNamesRead, useIngredientNames } from '../useIngredientNames.ts';
import { useQuickMealToEdit } from './client.ts';
import { QuickMealForm } from './QuickMealForm.tsx';

/**
 * Shared by both waiting states, so the text stays the same when the meal has arrived but the
 * names have not.
 */
const loading = 'Loading…';

export function QuickMealEditorPage() {
  const { quickMealId } = useParams();
  const title = quickMealId ? 'Edit quick meal' : 'New quick meal';
  return (
    <PageFrame narrow breadcrumbs={[{ label: 'Meals', path: '/meals' }, { label: title }]}>
      <PageHeader
        back={{ to: '/meals', label: 'Meals' }}
        title={title}
        summary="The ingredients and amounts one serving uses."
      />
      {quickMealId ? <SavedQuickMeal key={quickMealId} id={quickMealId} /> : <QuickMealForm />}
    </PageFrame>
  );
}

function SavedQuickMeal({ id }: { id: string }) {
  const names = useIngredientNames();
  // Once the names are read, the form opens even if an ingredient was not among them; its row is
  // then empty. Before that, it opens as soon as each item's name has a uuid, which is at once for
  // a meal without items.
  const areNamesRead = useAreIngredientNamesRead();
  return (
    <Loaded
      read={useQuickMealToEdit(id)}
      loading={loading}
      failed="This quick meal could not be found."
    >
      {(meal) =>
        // Otherwise, the form would report ingredients as missing that are still loading.
        areNamesRead || meal.items.every((item) => names.get(item.ingredient_id)?.uuid) ? (
          <QuickMealForm meal={meal} />
        ) : (
          <LoadingLine>{loading}</LoadingLine>
        )
      }
    </Loaded>
  );
}
