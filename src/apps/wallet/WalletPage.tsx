/*
 * Puts the wallet together: it loads the data, shows the entry form, the balances, the accounts
 * with goals and the searchable transactions, and opens the dialog for a new account or goal. Two
 * views of the data run side by side, the wallet as read and the wallet as the user has left it
 * with saves still on their way. The selected account and the search text go to the list as
 * deferred values, so the controls respond before the list does.
 */
import { Wallet } from 'lucide-react';
import { useDeferredValue, useMemo, useState } from 'react';
import { useLocation } from 'react-router';
import { useHistoryDialog } from '#/ui/dialogs/useHistoryDialog.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { AFrameLater } from '#/ui/page/AFrameLater.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import grid from '#/ui/page/pageGrid.module.css';
import { AccountsAndGoals } from './AccountsAndGoals.tsx';
import { useWalletAsLeft, useWalletData } from './client.ts';
import { NewWalletAccountDialog } from './NewWalletAccountDialog.tsx';
import { QuickTransactionForm } from './QuickTransactionForm.tsx';
import { findTransactions, type WalletData } from './records.ts';
import { TransactionList } from './TransactionList.tsx';
import { WalletBalanceSummary } from './WalletBalanceSummary.tsx';
import styles from './WalletPage.module.css';

/** The only page of Wallet. */
export function WalletPage() {
  // `shown` is compared with the two known names before the dialog is rendered, so another value
  // opens nothing. The name also serves as the key, so going from one kind to the other starts
  // with a fresh dialog.
  const dialog = useHistoryDialog('walletDialog');
  return (
    <PageFrame>
      <PageHeader
        title="Wallet"
        actions={
          <Button variant="ghost" onClick={() => dialog.show('account')}>
            New account
          </Button>
        }
      />
      <Loaded
        read={useWalletData()}
        loading="Loading wallet…"
        failed="Could not load wallet."
        canRetry
      >
        {(data) => <Contents data={data} onNew={dialog.show} />}
      </Loaded>
      {(dialog.shown === 'account' || dialog.shown === 'goal') && (
        <NewWalletAccountDialog key={dialog.shown} kind={dialog.shown} onClose={dialog.close} />
      )}
    </PageFrame>
  );
}

interface ContentsProps {
  data: WalletData;
  onNew: (kind: 'account' | 'goal') => void;
}

function Contents({ data, onNew }: ContentsProps) {
  const { accounts, transactions } = data;
  // Falls back to the data as read while there is no view with the pending changes yet.
  const left = useWalletAsLeft() ?? data;
  const [accountId, setAccountId] = useState('');
  // The account panel gets `accountId` and marks the choice at once; the list gets this value,
  // which may lag a render behind while a long list is redrawn.
  const shownId = useDeferredValue(accountId);
  // The first one may still be on its way.
  const hasAccounts = accounts.length > 0;
  // Tests the accounts as left, not as read. Just after the first account is created, `left` has
  // one and `accounts` none: the empty state goes away, while the form and the list wait for
  // `hasAccounts`.
  if (left.accounts.length === 0) {
    return (
      <EmptyState
        icon={Wallet}
        title="A place for your money"
        action={<Button onClick={() => onNew('account')}>Create your first account</Button>}
      >
        Add an account, then record your first expense.
      </EmptyState>
    );
  }
  // The balances are worked out from accounts and transactions of the same read, so they agree
  // with each other. The panel and the list take theirs from `left`, where a change shows before
  // the server has answered.
  return (
    <>
      {hasAccounts && <QuickTransactionForm accounts={accounts} categories={left.categories} />}
      <WalletBalanceSummary accounts={accounts} transactions={transactions} />
      <div className={styles.columns}>
        <AccountsAndGoals
          accounts={left.accounts}
          goals={left.goals}
          accountId={accountId}
          onSelect={setAccountId}
          onNewGoal={() => onNew('goal')}
        />
        {hasAccounts && (
          <FoundTransactions {...data} transactions={left.transactions} accountId={shownId} />
        )}
      </div>
    </>
  );
}

/** The transactions of one account or of all, with a search box. */
function FoundTransactions({
  accounts,
  categories,
  transactions,
  accountId,
}: WalletData & { accountId: string }) {
  // A hash of `#transaction-42` gives the target "42", matching the id that a row puts on its
  // element. With another hash the target is undefined and nothing is scrolled to.
  const { hash } = useLocation();
  const [typed, setTyped] = useState('');
  // The list updates at low priority, so typing never waits for it.
  const search = useDeferredValue(typed);
  // Keeps the same array while its inputs are unchanged. Without that, each typed letter would
  // give the memoised list new props and redraw it before the deferred search had even changed.
  const found = useMemo(
    () => findTransactions(transactions, accountId, search),
    [transactions, accountId, search],
  );
  return (
    <div className={grid.stack}>
      <TextInput
        type="search"
        aria-label="Search transactions"
        placeholder="Search transactions…"
        value={typed}
        onChange={setTyped}
      />
      <AFrameLater>
        <TransactionList
          transactions={found}
          accounts={accounts}
          categories={categories}
          accountId={accountId}
          search={search}
          targetId={/^#transaction-(.+)$/.exec(hash)?.[1]}
        />
      </AFrameLater>
    </div>
  );
}
