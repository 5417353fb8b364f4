import type { AppEntry } from '#/ui/app/app.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetFieldLink } from '#/ui/widgets/WidgetLink.tsx';
import { useWalletData } from './client.ts';
import { WalletPage } from './lazyScreens.ts';
import { WalletBalanceSummary } from './WalletBalanceSummary.tsx';

/** The balances at a glance, and a shortcut for recording an expense. */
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
            <WidgetFieldLink page={WalletPage} to="/wallet?entry=expense">
              Add expense
            </WidgetFieldLink>
            <WidgetFieldLink page={WalletPage} to="/wallet?entry=income">
              Add income
            </WidgetFieldLink>
          </>
        ) : (
          <WidgetFieldLink page={WalletPage} to="/wallet" state={{ walletDialog: 'account' }}>
            Add an account
          </WidgetFieldLink>
        )
      }
    >
      {data && hasAccounts ? (
        <WalletBalanceSummary accounts={data.accounts} transactions={data.transactions} />
      ) : (
        <Text color="subtle" size="sm">
          No accounts yet.
        </Text>
      )}
    </WidgetCard>
  );
}
