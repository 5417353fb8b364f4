import type { ReactNode } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { ProgressBar } from '#/ui/kit/ProgressBar.tsx';
import styles from './AccountsAndGoals.module.css';
import { AddMoneyToGoal } from './AddMoneyToGoal.tsx';
import {
  type AccountType,
  formatWalletAmount,
  type SavingsGoal,
  type WalletData,
} from './records.ts';

export interface AccountsAndGoalsProps extends Pick<WalletData, 'accounts' | 'goals'> {
  /** The id of the account whose transactions are shown, as text; empty for all accounts. */
  accountId: string;
  onSelect: (accountId: string) => void;
  onNewGoal: () => void;
}

/** The accounts and savings goals. Pressing an account filters the transactions by it. */
export function AccountsAndGoals({
  accounts,
  goals,
  accountId,
  onSelect,
  onNewGoal,
}: AccountsAndGoalsProps) {
  return (
    <aside className={styles.column} aria-label="Accounts and goals">
      <section className={styles.group}>
        <h2 className={styles.heading}>Accounts</h2>
        <Toggle pressed={accountId === ''} onPress={() => onSelect('')}>
          <span className={styles.name}>All accounts</span>
        </Toggle>
        {accounts
          .filter(({ kind }) => kind === 'spending')
          .map(({ id, name, icon, color, account_type, balance }) => (
            <Toggle
              key={id}
              inert={isUnsaved(id)}
              pressed={accountId === String(id)}
              onPress={() => onSelect(String(id))}
            >
              <AppIcon
                variant="tile"
                icon={icon ?? accountIcons[account_type]}
                fallback="icon:landmark"
                color={color}
              />
              <span className={styles.name}>
                {name} <small>· {accountTypeNames[account_type] ?? 'Bank'}</small>
              </span>
              <span className={styles.balance}>{formatWalletAmount(balance)}</span>
            </Toggle>
          ))}
      </section>
      <section className={styles.group}>
        <div className={styles.headingRow}>
          <h2 className={styles.heading}>Goals</h2>
          <Button size="sm" variant="ghost" onClick={onNewGoal}>
            + New goal
          </Button>
        </div>
        {goals.length === 0 && (
          <p className={styles.empty}>A trip, a rainy day. Give your savings a purpose.</p>
        )}
        {goals.map((goal) => (
          <div key={goal.id} className={styles.goal} inert={isUnsaved(goal.account_id)}>
            <Toggle
              pressed={accountId === String(goal.account_id)}
              onPress={() => onSelect(String(goal.account_id))}
            >
              <AppIcon
                variant="tile"
                icon={goal.icon}
                fallback="icon:piggy-bank"
                color={goal.color}
              />
              <span className={styles.name}>{goal.name}</span>
            </Toggle>
            <div className={styles.goalBody}>
              <GoalProgress goal={goal} />
              <AddMoneyToGoal goal={goal} accounts={accounts} />
            </div>
          </div>
        ))}
      </section>
    </aside>
  );
}

interface ToggleProps {
  pressed: boolean;
  onPress: () => void;
  inert?: boolean;
  children: ReactNode;
}

function Toggle({ pressed, onPress, ...rest }: ToggleProps) {
  return (
    <button
      type="button"
      className={styles.toggle}
      aria-pressed={pressed}
      onClick={onPress}
      {...rest}
    />
  );
}

function GoalProgress({ goal }: { goal: SavingsGoal }) {
  const target = Number(goal.target.amount);
  const saved = Number(goal.balance.amount);
  const left = formatWalletAmount({
    ...goal.target,
    amount: Math.max(0, target - saved).toFixed(2),
  });
  return (
    <>
      <ProgressBar label={`${goal.name} progress`} value={saved} max={target} />
      <p className={styles.toGo}>
        {goal.status === 'completed' ? 'Goal reached' : `${left} to go`}
      </p>
    </>
  );
}

const accountIcons: Record<AccountType, string> = {
  bank: 'icon:landmark',
  cash: 'icon:banknote',
  credit: 'icon:credit-card',
};

const accountTypeNames: Record<AccountType, string> = {
  bank: 'Bank',
  cash: 'Cash',
  credit: 'Credit card',
};
