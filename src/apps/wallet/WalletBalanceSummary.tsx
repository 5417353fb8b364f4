/*
 * Shows one block per summary that `summariseWallet` returns, with what is available, what is set
 * aside, and what came in and went out this month. Nothing is added up here: amounts stay apart by
 * currency, and each block formats its figures in its own.
 */
import { deviceDateText } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { formatMoney } from '#/ui/money/money.ts';
import { PartsLine } from '#/ui/page/PartsLine.tsx';
import { summariseWallet, type WalletAccount, type WalletTransaction } from './records.ts';
import styles from './WalletBalanceSummary.module.css';

export interface WalletBalanceSummaryProps {
  accounts: readonly WalletAccount[];
  transactions: readonly WalletTransaction[];
}

/** For each currency, the money available to spend and the money set aside. */
export function WalletBalanceSummary({ accounts, transactions }: WalletBalanceSummaryProps) {
  // One day both names the month and goes into the sums, so the label and the figures move to a
  // new month together.
  const today = useToday();
  const month = deviceDateText(today, { month: 'long' });
  return (
    <div className={styles.currencies}>
      {summariseWallet(accounts, transactions, today).map((summary) => {
        // Bound to the currency of this summary, so figures of two currencies can't be mixed
        // within a block.
        const money = (amount: number) => formatMoney(amount, summary.currency);
        return (
          <div key={summary.currency}>
            <p className={styles.available}>
              Available <strong>{money(summary.available)}</strong>
            </p>
            <p className={styles.rest}>
              <PartsLine
                parts={[
                  `Set aside ${money(summary.setAside)}`,
                  `${month}: in ${money(summary.monthIn)}`,
                  `out ${money(summary.monthOut)}`,
                ]}
              />
            </p>
          </div>
        );
      })}
    </div>
  );
}
