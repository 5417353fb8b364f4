import { Plus } from 'lucide-react';
import { Link } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { AFrameLater } from '#/ui/page/AFrameLater.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import grid from '#/ui/page/pageGrid.module.css';
import { useRecipeSuggestions, useRecipes } from '../recipes/client.ts';
import { ScanLink } from '../scan/ScanLink.tsx';
import { useTrips } from '../shopping/client.ts';
import { useStockBatches, useUseSoonItems } from '../stock/client.ts';
import { KitchenSetupCard } from './KitchenSetupCard.tsx';
import { ShoppingCard } from './ShoppingCard.tsx';
import { TodaysMealsCard } from './TodaysMealsCard.tsx';
import styles from './today.module.css';
import { UseSoonCard } from './UseSoonCard.tsx';
import { WhatToCookCard } from './WhatToCookCard.tsx';

/** An overview of the kitchen. Each card links to the page for its task. */
export function GroceryTodayPage() {
  const lists = [useStockBatches(), useRecipes(), useTrips()];
  const isNew = lists.every(({ data }) => data?.length === 0);
  // The setup card is at the top. If it appeared late, it would push everything else down.
  const mayBeNew =
    !isNew && lists.every(({ data, isFetched }) => (data ? data.length === 0 : !isFetched));
  return (
    <PageFrame>
      <PageHeader
        title="Your kitchen"
        summary={useKitchenSummary()}
        actions={
          <>
            <ScanLink />
            <Button asChild>
              <Link to="/grocery/inventory?add=1">
                <Plus size={16} aria-hidden="true" />
                Add food
              </Link>
            </Button>
          </>
        }
      />
      {isNew && <KitchenSetupCard />}
      {mayBeNew && <LoadingLine>Loading your kitchen…</LoadingLine>}
      {/* Hidden, not unmounted, so that the cards can load in the meantime. */}
      <div hidden={mayBeNew}>
        <div className={styles.columns}>
          <div className={grid.stack}>
            <UseSoonCard />
            <AFrameLater>
              <WhatToCookCard />
            </AFrameLater>
          </div>
          <div className={grid.stack}>
            <AFrameLater>
              <ShoppingCard />
              <TodaysMealsCard />
            </AFrameLater>
          </div>
        </div>
      </div>
    </PageFrame>
  );
}

/** Leaves out queries that failed, since their cards report that. Without any, the line's room stays. */
function useKitchenSummary(): string | undefined {
  const due = useUseSoonItems(3);
  const ideas = useRecipeSuggestions();
  if (due.isLoading || ideas.isPending) return undefined;
  const urgent = due.data?.length;
  const ready = ideas.data?.cookable.length;
  const known = [
    urgent === 0
      ? 'Nothing urgent to use up'
      : urgent && `${plural(urgent, 'food')} to use in the next 3 days`,
    ready && `${plural(ready, 'recipe')} ready to cook`,
  ].filter(Boolean);
  return known.join(' · ') || undefined;
}
