/*
 * Assembles the stock page from a header, tabs, one of three views and the dialogs. The view is
 * read from the address, so the tabs are plain links and a reload keeps the view. One set of stock
 * dialogs serves both views that list food, and its element is rendered once beside them. The
 * dialogs for adding are separate and follow the state from `useAddressDialog`.
 */
import { Plus } from 'lucide-react';
import { useSearchParams } from 'react-router';
import { useAddressDialog } from '#/ui/dialogs/useAddressDialog.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { LinkTabs } from '#/ui/page/LinkTabs.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { usePrefetchedIngredients } from '../catalog/client.ts';
import { ScanLink } from '../scan/ScanLink.tsx';
import { AddFoodDialog } from './AddFoodDialog.tsx';
import { usePreparedFoods, useStockAsLeft, useUseSoonItems } from './client.ts';
import { AddCookedFoodDialog } from './cookedFoodDialogs.tsx';
import { isInStock } from './records.ts';
import { StockHistory } from './StockHistory.tsx';
import { StockList } from './StockList.tsx';
import { UseSoonView } from './UseSoonView.tsx';
import { useStockDialogs } from './useStockDialogs.tsx';

/**
 * The keys are exactly what `toStockView` returns, so the current view can be looked up here to
 * mark its tab.
 */
const viewPaths = {
  all: '/grocery/inventory',
  soon: '/grocery/inventory?view=soon',
  history: '/grocery/inventory?view=history',
};

/**
 * A missing or unknown value falls back to "all", so `?view=other` shows the full list.
 */
const toStockView = (text: string | null) => (text === 'soon' || text === 'history' ? text : 'all');

/** All food in the kitchen, what to use soon, and the history. */
export function StockPage() {
  const [params] = useSearchParams();
  const view = toStockView(params.get('view'));
  const { dialogs, element } = useStockDialogs();
  const adding = useAddressDialog(['add'], { replace: true });
  const add = (what: 'food' | 'cooked') => adding.show('add', what);
  // Any value other than "cooked" selects the dialog for plain food. The choice is made on every
  // render, but nothing is mounted until `adding.shown` is set.
  const AddDialog = adding.shown?.value === 'cooked' ? AddCookedFoodDialog : AddFoodDialog;
  // Fixed at 7 days to match "this week" in the summary, whatever window the user picks in the
  // view of food to use soon. It is 0 until the items are read, which leaves the count off the tab
  // and out of the summary.
  const due = useUseSoonItems(7).data?.length ?? 0;
  usePrefetchedIngredients();

  return (
    <PageFrame>
      <PageHeader
        title="Stock"
        summary={useStockSummary(due)}
        actions={
          <>
            <ScanLink />
            <Button onClick={() => add('food')}>
              <Plus size={16} aria-hidden="true" />
              Add food
            </Button>
          </>
        }
      />
      <LinkTabs
        label="Stock views"
        tabs={[
          { label: 'Everything', to: viewPaths.all },
          { label: due ? `Use soon · ${due}` : 'Use soon', to: viewPaths.soon },
          { label: 'History', to: viewPaths.history },
        ]}
        current={viewPaths[view]}
      />
      {view === 'all' && <StockList dialogs={dialogs} onAdd={add} />}
      {view === 'soon' && <UseSoonView dialogs={dialogs} />}
      {view === 'history' && <StockHistory />}
      {element}
      {adding.shown && <AddDialog onClose={adding.close} />}
    </PageFrame>
  );
}

function useStockSummary(due: number): string | undefined {
  const batches = useStockAsLeft().data;
  const dishes = usePreparedFoods().data?.filter(isInStock);
  // Waits for both reads, so the summary never shows a total that lacks the cooked dishes.
  if (!batches || !dishes) return undefined;
  // Counts distinct ingredients, not batches: two batches of milk and one of rice make 2 foods. A
  // count of 0 dishes or 0 due items is falsy and gets filtered out along with its separator,
  // while the foods part is text and stays even at zero.
  return [
    plural(new Set(batches.map((batch) => batch.ingredient_uuid)).size, 'food'),
    dishes.length && plural(dishes.length, 'cooked dish', 'cooked dishes'),
    due && `${due} to use this week`,
  ]
    .filter(Boolean)
    .join(' · ');
}
