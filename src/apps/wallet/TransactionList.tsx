import { X } from 'lucide-react';
import { useState } from 'react';
import { dayLabel, localNoon } from '#/ui/dates/dates.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { useGrowingList } from '#/ui/page/growingList.tsx';
import { useRestoreTransaction } from './client.ts';
import { transactionDay, type WalletData, type WalletTransaction } from './records.ts';
import styles from './TransactionList.module.css';
import { TransactionRow } from './TransactionRow.tsx';

export interface TransactionListProps extends Pick<WalletData, 'accounts' | 'categories'> {
  /** Those to show, the latest first. */
  transactions: readonly WalletTransaction[];
  /** The account they were chosen by, as text; empty for all. */
  accountId: string;
  /** The `ledger_id` of the one to bring into view. */
  targetId?: string | undefined;
}

export function TransactionList({
  transactions,
  accounts,
  categories,
  accountId,
  targetId,
}: TransactionListProps) {
  const [removed, setRemoved] = useState<WalletTransaction | null>(null);
  const target = transactions.findIndex(({ ledger_id }) => String(ledger_id) === targetId);
  const { shown, end } = useGrowingList(transactions.length, target + 1);

  return (
    <section aria-label="Transactions">
      {transactions.length === 0 && (
        <p className={styles.empty}>No transactions here. Add an expense or income above.</p>
      )}
      {groupByDay(transactions.slice(0, shown)).map(([label, ofDay]) => (
        <section key={label} className={styles.day} aria-label={label}>
          <h3 className={styles.label}>{label}</h3>
          <ul className={styles.rows}>
            {ofDay.map((transaction) => (
              <TransactionRow
                key={transaction.id}
                transaction={transaction}
                accounts={accounts}
                categories={categories}
                accountId={accountId}
                isTarget={String(transaction.ledger_id) === targetId}
                onRemoved={setRemoved}
              />
            ))}
          </ul>
        </section>
      ))}
      {end}
      {removed && (
        <UndoBar key={removed.ledger_id} transaction={removed} onClose={() => setRemoved(null)} />
      )}
    </section>
  );
}

/** Groups stand where their first transaction does. */
function groupByDay(transactions: readonly WalletTransaction[]): [string, WalletTransaction[]][] {
  const groups = new Map<string, WalletTransaction[]>();
  for (const transaction of transactions) {
    const day = transactionDay(transaction);
    const group = groups.get(day);
    if (group) group.push(transaction);
    else groups.set(day, [transaction]);
  }
  return [...groups].map(([day, ofDay]) => [dayLabel(localNoon(day)), ofDay]);
}

/** Stays until it is used: there is no hurry. */
function UndoBar({
  transaction,
  onClose,
}: {
  transaction: WalletTransaction;
  onClose: () => void;
}) {
  const restoring = useRestoreTransaction(transaction.ledger_id, onClose);
  return (
    <div className={styles.undo} role="status">
      <span>Transaction removed</span>
      <Button
        size="sm"
        variant="ghost"
        loading={restoring.isPending}
        onClick={() => restoring.mutate({})}
      >
        Undo
      </Button>
      <button type="button" className={styles.dismiss} aria-label="Dismiss" onClick={onClose}>
        <X size={16} aria-hidden="true" />
      </button>
      {restoring.isError && (
        <span role="alert" className={styles.undoFailure}>
          Could not undo. Try again.
        </span>
      )}
    </div>
  );
}
