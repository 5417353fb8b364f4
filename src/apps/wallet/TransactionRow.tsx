/*
 * Draws one transaction as a list row with its icon, texts, signed amount and a menu to edit or
 * remove it. The direction is worked out once from the kind and the account being shown, and both
 * the icon and the amount follow it. Editing is handed to the parent, while removal is sent from
 * here: the row hides as soon as it is pressed, shows a failure in place, and tells the parent
 * after success.
 */
import { ArrowDownLeft, ArrowRightLeft, ArrowUpRight } from 'lucide-react';
import { memo } from 'react';
import { Link } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { MenuItem } from '#/ui/kit/Menu.tsx';
import { MoreMenu } from '#/ui/kit/MoreMenu.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useRemoveTransaction } from './client.ts';
import {
  formatWalletAmount,
  type WalletAccount,
  type WalletCategory,
  type WalletTransaction,
} from './records.ts';
import styles from './TransactionRow.module.css';

export interface TransactionRowProps {
  transaction: WalletTransaction;
  accounts: readonly WalletAccount[];
  categories: readonly WalletCategory[];
  /** The id of the account whose transactions are shown, as text; empty for all accounts. */
  accountId: string;
  onEdit: (transaction: WalletTransaction) => void;
  /** Called when the transaction is gone from the server and from the screen. */
  onRemoved: (transaction: WalletTransaction, pressedAt: number) => void;
}

/**
 * Memoised, which pays off as long as the parent passes callbacks that keep their identity, as
 * `TransactionList` does. The row is inert while its ledger id is an unsaved one, because removal
 * addresses the server by that id.
 */
export const TransactionRow = memo(function TransactionRow({
  transaction,
  accounts,
  categories,
  accountId,
  onEdit,
  onRemoved,
}: TransactionRowProps) {
  // `at` is the `performance.now()` value given to `mutate` in the menu below. It travels through
  // the save, so the parent can tell which of several removals was pressed last, whatever the
  // order of the answers.
  const removing = useRemoveTransaction(transaction, (at) => onRemoved(transaction, at));
  const { kind, description, shopping_thing_id } = transaction;
  const isTransfer = kind === 'transfer';
  // A transfer from account 1 to account 2 is incoming while "2" is shown and outgoing while "1"
  // is. With all accounts shown, `accountId` is empty and matches no destination; `isNeutral` then
  // keeps the amount without a sign.
  const isIncoming =
    kind === 'income' || (isTransfer && String(transaction.destination_id) === accountId);
  // Gives empty text for a null id or for an account that is not in the list, so the row still
  // renders.
  const nameOf = (id: number | null) => accounts.find((one) => one.id === id)?.name ?? '';
  const category = categories.find(({ id }) => id === transaction.category_id);
  // Transfers are tested first: they keep the two-way arrow even when `isIncoming` is true.
  const Icon = isTransfer ? ArrowRightLeft : isIncoming ? ArrowDownLeft : ArrowUpRight;

  return (
    <li
      id={`transaction-${transaction.ledger_id}`}
      // It goes at the press, and is back if it can't be removed. Until then it is only hidden: in a removed
      // row, the focus would go to the next one, not to "Undo".
      className={classes(styles.row, removing.isPending && styles.removed)}
      inert={removing.isPending || isUnsaved(transaction.ledger_id)}
    >
      <Icon
        className={classes(styles.icon, isIncoming && styles.incoming)}
        size={18}
        strokeWidth={1.75}
        aria-hidden="true"
      />
      <div className={styles.texts}>
        <p className={styles.title}>
          {shopping_thing_id != null ? (
            <Link to={`/shopping/${encodeURIComponent(shopping_thing_id)}`}>{description}</Link>
          ) : isTransfer ? (
            `${nameOf(transaction.account_id)} → ${nameOf(transaction.destination_id)}`
          ) : (
            description
          )}
        </p>
        <p className={styles.detail}>
          {isTransfer ? description : nameOf(transaction.account_id)}
          {category && (
            <>
              {' · '}
              {category.icon && <AppIcon icon={category.icon} color={category.color} size="xs" />}
              {category.name}
            </>
          )}
        </p>
      </div>
      <Amount
        transaction={transaction}
        isIncoming={isIncoming}
        isNeutral={isTransfer && !accountId}
      />
      <MoreMenu label={`Actions for ${description}`}>
        <MenuItem onSelect={() => onEdit(transaction)}>Edit transaction</MenuItem>
        <MenuItem danger onSelect={() => removing.mutate(performance.now())}>
          Remove transaction
        </MenuItem>
      </MoreMenu>
      <SaveFailure saving={removing} className={styles.failure}>
        Could not remove this transaction.
      </SaveFailure>
    </li>
  );
});

interface AmountProps {
  transaction: WalletTransaction;
  isIncoming: boolean;
  /** For a transfer while all accounts are shown. */
  isNeutral: boolean;
}

/**
 * The sign comes from the two flags, not from the stored amount. `isNeutral` has to be tested
 * first, or a transfer seen across all accounts would get a minus.
 */
function Amount({ transaction, isIncoming, isNeutral }: AmountProps) {
  const amount = formatWalletAmount(transaction.amount);
  if (isNeutral) return <span className={classes(styles.amount, styles.neutral)}>{amount}</span>;
  if (isIncoming) return <span className={classes(styles.amount, styles.incoming)}>+{amount}</span>;
  return <span className={styles.amount}>−{amount}</span>;
}
