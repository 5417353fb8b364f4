/*
 * Lists batches and cooked dishes that are due within a chosen number of days. The window is kept
 * in state and passed to the read, so another choice asks for another list instead of filtering
 * the present one. The items are drawn in the order they arrive, a few at a time, and each kind
 * uses the same row as the main stock list.
 */
import { CalendarCheck } from 'lucide-react';
import { useState } from 'react';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { CookedFoodRow } from './CookedFoodRow.tsx';
import { useUseSoonItems } from './client.ts';
import type { UseSoonItem } from './records.ts';
import { StockBatchRow } from './StockBatchRow.tsx';
import styles from './stock.module.css';
import type { StockDialogs } from './useStockDialogs.tsx';

/**
 * The values are day counts that go to the read as they are.
 */
const useSoonWindows = [
  { value: 3, label: '3 days' },
  { value: 7, label: 'A week' },
  { value: 14, label: '2 weeks' },
  { value: 30, label: 'A month' },
];

export function UseSoonView({ dialogs }: { dialogs: StockDialogs }) {
  // Has to be one of the windows above for a button to be marked. The stock page counts with 7
  // days too, so the list first shown agrees with the number on its tab.
  const [days, setDays] = useState(7);
  return (
    <>
      <div className={styles.window}>
        <Text size="sm" color="subtle">
          Use it, move it to the freezer, or throw it away. Expired food is listed first.
        </Text>
        <ChoiceButtons
          label="Due within"
          hideLabel
          options={useSoonWindows}
          value={days}
          onChange={setDays}
        />
      </div>
      <Loaded
        read={useUseSoonItems(days)}
        loading="Checking dates…"
        failed="Could not load food that needs using. Reload to try again."
      >
        {(items) => (
          <SectionCard label="Use soon" flush>
            {items.length ? (
              <DueFood key={days} items={items} dialogs={dialogs} />
            ) : (
              <EmptyState icon={CalendarCheck} title="Nothing due in this window">
                Food with a use-by date shows here as the date gets close.
              </EmptyState>
            )}
          </SectionCard>
        )}
      </Loaded>
    </>
  );
}

/**
 * The parent gives this a key of the chosen days, so a new window starts again with a short list.
 */
function DueFood({ items, dialogs }: { items: UseSoonItem[]; dialogs: StockDialogs }) {
  // Batches and dishes are cut as one list, so 10 rows may be a mix of both. Their keys carry a
  // prefix because the ids belong to different records: "batch 5" and "dish 5" can stand side by
  // side without a clash. The batch rows name their place here, as no heading does.
  const { shown, end } = useGrowingList(items.length, { step: 10 });
  return (
    <>
      <ul>
        {items
          .slice(0, shown)
          .map((item) =>
            item.kind === 'batch' ? (
              <StockBatchRow
                key={`batch ${item.id}`}
                batch={item.batch}
                dialogs={dialogs}
                showPlace
              />
            ) : (
              <CookedFoodRow key={`dish ${item.id}`} food={item.food} dialogs={dialogs} />
            ),
          )}
      </ul>
      {end}
    </>
  );
}
