import { type FormEvent, useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import styles from './AddMoneyToGoal.module.css';
import { useRecordTransaction } from './client.ts';
import { parseWalletAmount, type SavingsGoal, type WalletAccount } from './records.ts';
import { accountById } from './transactionDraft.ts';

export interface AddMoneyToGoalProps {
  goal: SavingsGoal;
  accounts: readonly WalletAccount[];
}

/** Moves money from an everyday account to the account behind a goal. */
export function AddMoneyToGoal({ goal, accounts }: AddMoneyToGoalProps) {
  const currency = goal.target.currency_code;
  const sources = accounts.filter(
    ({ id, kind, balance }) =>
      kind === 'spending' &&
      !isUnsaved(id) &&
      id !== goal.account_id &&
      balance.currency_code === currency,
  );
  const [isOpen, setOpen] = useState(false);
  const form = useForm(() => ({ amount: '', sourceId: String(sources[0]?.id ?? '') }), {
    keptAs: `money for goal ${goal.id}`,
    staysOpen: true,
    nextKeeps: ['sourceId'],
  });
  const { sourceId } = form.draft;
  const amount = parseWalletAmount(form.draft.amount);
  const source = accountById(sources, sourceId);
  const saving = useRecordTransaction({ form });

  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (!source || !amount) return;
    const transfer = {
      account_id: source.id,
      kind: 'transfer',
      amount,
      description: `To ${goal.name}`,
      destination_id: goal.account_id,
      timestamp: `${toIsoDate()}T12:00:00`,
    } as const;
    saving.mutate(transfer, () => setOpen(false));
  };

  return (
    <Disclosure summary="+ Add money" open={isOpen} onOpenChange={setOpen}>
      <form className={styles.form} aria-label={`Add money to ${goal.name}`} onSubmit={submit}>
        <SaveFailure saving={saving}>Could not add money.</SaveFailure>
        {sources.length === 0 && (
          <p className={styles.noSource}>Create an everyday account in {currency} first.</p>
        )}
        <NumberInput
          aria-label="Savings amount"
          size="sm"
          placeholder="0.00"
          value={form.draft.amount}
          onChange={(typed) => form.change({ amount: typed })}
        />
        <Select
          aria-label="From account"
          size="sm"
          placeholder="Choose account"
          options={sources.map(({ id, name }) => ({ value: String(id), label: name }))}
          value={source ? sourceId : ''}
          onChange={(chosen) => form.change({ sourceId: chosen })}
        />
        <Button type="submit" size="sm" disabled={!source || !amount} loading={saving}>
          Save contribution
        </Button>
        <CancelButton form={form} size="sm" onClose={() => setOpen(false)} />
      </form>
    </Disclosure>
  );
}
