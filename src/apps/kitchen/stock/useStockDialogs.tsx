import { type ReactNode, useMemo, useState } from 'react';
import {
  CorrectAmountDialog,
  MoveBatchDialog,
  ThrowAwayBatchDialog,
  UseBatchDialog,
  UseByDateDialog,
} from './batchDialogs.tsx';
import { EatPortionsDialog, ThrowAwayCookedDialog } from './cookedFoodDialogs.tsx';
import type { PreparedFood, StockBatch } from './records.ts';

const batchDialogs = {
  use: UseBatchDialog,
  adjust: CorrectAmountDialog,
  move: MoveBatchDialog,
  date: UseByDateDialog,
  discard: ThrowAwayBatchDialog,
};

const cookedDialogs = { eat: EatPortionsDialog, discard: ThrowAwayCookedDialog };

export interface StockDialogs {
  openBatch: (action: keyof typeof batchDialogs, batch: StockBatch) => void;
  openCooked: (action: keyof typeof cookedDialogs, food: PreparedFood) => void;
}

/**
 * Manages one dialog for all rows of a page. The dialog keeps the food as it was when opened, so its texts
 * don't change when the lists are refetched. `dialogs` never changes, so rows can use `memo`.
 */
export function useStockDialogs(): { dialogs: StockDialogs; element: ReactNode } {
  const [element, setElement] = useState<ReactNode>(null);
  const dialogs = useMemo<StockDialogs>(() => {
    const close = () => setElement(null);
    return {
      openBatch(action, batch) {
        const Dialog = batchDialogs[action];
        setElement(<Dialog key={batch.id} batch={batch} onClose={close} />);
      },
      openCooked(action, food) {
        const Dialog = cookedDialogs[action];
        setElement(<Dialog key={food.id} food={food} onClose={close} />);
      },
    };
  }, []);
  return { dialogs, element };
}
