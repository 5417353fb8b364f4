import { Link } from 'react-router';
import type { AppEntry } from '#/ui/app/app.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { useWalletData } from './client.ts';
import { WalletBalanceSummary } from './WalletBalanceSummary.tsx';

/** The balances at a glance, and the way to record what was just spent. */
export function BalanceWidget({ app }: { app: AppEntry }) {
  const { data, isPending, isLoadingError } = useWalletData();
  const hasAccounts = Boolean(data?.accounts.length);
  return (
    <WidgetCard
      app={app}
      loading={isPending}
      failed={isLoadingError}
      actions={
        hasAccounts ? (
          <>
            <Action to="/wallet?entry=expense">Add expense</Action>
            <Action to="/wallet?entry=income">Add income</Action>
          </>
        ) : (
          <Action to="/wallet" state={{ walletDialog: 'account' }}>
            Add an account
          </Action>
        )
      }
    >
      {data && hasAccounts ? (
        <WalletBalanceSummary accounts={data.accounts} transactions={data.transactions} />
      ) : (
        <Text color="subtle">No accounts yet.</Text>
      )}
    </WidgetCard>
  );
}

function Action({ to, state, children }: { to: string; state?: unknown; children: string }) {
  return (
    <Button asChild variant="secondary" size="sm">
      <Link to={to} state={state}>
        {children}
      </Link>
    </Button>
  );
}
