import { useParams } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { useQuickMeal } from './client.ts';
import { QuickMealForm } from './QuickMealForm.tsx';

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
  return (
    <Loaded read={useQuickMeal(id)} loading="Loading…" failed="This quick meal could not be found.">
      {(meal) => <QuickMealForm meal={meal} />}
    </Loaded>
  );
}
