import { memo, useEffect, useRef, useState } from 'react';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { dayLabel, localNoon } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { classes } from '#/ui/kit/classes.ts';
import { groupBy } from '#/ui/kit/groupBy.ts';
import { bringOnView } from '#/ui/kit/whenDrawn.ts';
import { UndoNotice } from '#/ui/page/UndoNotice.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { useIsRemovingSince, useRestoreTransaction } from './client.ts';
import { EditTransactionDialog } from './EditTransactionDialog.tsx';
import { transactionDay, type WalletData, type WalletTransaction } from './records.ts';
import styles from './TransactionList.module.css';
import { TransactionRow } from './TransactionRow.tsx';

export interface TransactionListProps extends Pick<WalletData, 'accounts' | 'categories'> {
  /** The transactions to show, the latest first. */
  transactions: readonly WalletTransaction[];
  /** The id of the account they are filtered by, as text; empty for all accounts. */
  accountId: string;
  /** The text they are filtered by. */
  search: string;
  /** The `ledger_id` of the transaction to scroll to. */
  targetId?: string | undefined;
}

export const TransactionList = memo(function TransactionList({
  transactions,
  accounts,
  categories,
  accountId,
  search,
  targetId,
}: TransactionListProps) {
  const today = useToday();
  const [removed, setRemoved] = useState<Removal | null>(null);
  const offerUndo = useStableCallback((transaction: WalletTransaction, pressedAt: number) =>
    setRemoved((last) => (last && last.pressedAt > pressedAt ? last : { transaction, pressedAt })),
  );
  // Not in its row, which goes to another day with it.
  const [edited, setEdited] = useState<WalletTransaction | null>(null);
  const target = transactions.findIndex(({ ledger_id }) => String(ledger_id) === targetId);
  const { shown, part, end } = useGrowingList(transactions.length, {
    of: `${accountId} ${search}`,
    reach: target,
  });
  useScrollToTransaction(targetId, target !== -1);

  return (
    <section aria-label="Transactions">
      {/* Always mounted, so that screen readers announce a search without results. */}
      <div role="status">
        {transactions.length === 0 && (
          <p className={styles.empty}>No transactions here. Add an expense or income above.</p>
        )}
      </div>
      {groupByDay(transactions.slice(0, shown), today).map(([label, ofDay]) => (
        <section key={label} className={classes(part, styles.day)} aria-label={label}>
          <h3 className={styles.label}>{label}</h3>
          <ul>
            {ofDay.map((transaction) => (
              <TransactionRow
                key={transaction.id}
                transaction={transaction}
                accounts={accounts}
                categories={categories}
                accountId={accountId}
                onEdit={setEdited}
                onRemoved={offerUndo}
              />
            ))}
          </ul>
        </section>
      ))}
      {end}
      {edited && (
        <EditTransactionDialog
          accounts={accounts}
          categories={categories}
          transaction={transactions.find(({ id }) => id === edited.id) ?? edited}
          onClose={() => setEdited(null)}
        />
      )}
      {removed && (
        <RemovedNotice
          key={removed.transaction.ledger_id}
          {...removed}
          onClose={() => {
            focusNear(removed.transaction, transactions);
            setRemoved((last) => (last === removed ? null : last));
          }}
        />
      )}
    </section>
  );
});

/** Scrolls once per address: the row may render after the page, and again after a search. */
function useScrollToTransaction(id: string | undefined, isDrawn: boolean): void {
  const reached = useRef<string>(undefined);
  useEffect(() => {
    if (reached.current === id || (id && !isDrawn)) return;
    reached.current = id;
    bringOnView(document.getElementById(`transaction-${id}`));
  }, [id, isDrawn]);
}

/** Each group takes the position of its first transaction. */
const groupByDay = (transactions: readonly WalletTransaction[], today: string) =>
  [...groupBy(transactions, transactionDay)].map(
    ([day, ofDay]) => [dayLabel(localNoon(day), today), ofDay] as const,
  );

/** Moves the focus from the notice back to where the transaction was. */
function focusNear(removed: WalletTransaction, transactions: readonly WalletTransaction[]): void {
  if (!document.activeElement?.closest('[role=status]')) return;
  const near = transactions.find(({ timestamp }) => timestamp <= removed.timestamp);
  const rowOf = (one = removed) => document.getElementById(`transaction-${one.ledger_id}`);
  const row = rowOf() ?? rowOf(near);
  row?.querySelector('button')?.focus();
}

interface Removal {
  transaction: WalletTransaction;
  pressedAt: number;
}

function RemovedNotice({ transaction, pressedAt, onClose }: Removal & { onClose: () => void }) {
  const restoring = useRestoreTransaction(transaction.ledger_id);
  // Who has removed another one since means that one.
  const isOutdated = useIsRemovingSince(pressedAt);
  return (
    <UndoNotice
      onUndo={() => restoring.mutateForAnswer(undefined, onClose)}
      saving={restoring}
      pending={restoring.isPending || isOutdated}
      onDismiss={onClose}
    >
      Transaction removed
    </UndoNotice>
  );
}
