import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Select } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useChangeTransaction } from './client.ts';
import {
  transactionDay,
  type WalletAccount,
  type WalletCategory,
  type WalletTransaction,
} from './records.ts';
import {
  accountById,
  categoryOptions,
  choiceOfAccount,
  destinationOptions,
  entryOfDraft,
  type TransactionDraft,
} from './transactionDraft.ts';

export interface EditTransactionDialogProps {
  accounts: readonly WalletAccount[];
  categories: readonly WalletCategory[];
  transaction: WalletTransaction;
  onClose: () => void;
}

/** Open as long as it is mounted. */
export function EditTransactionDialog({
  accounts,
  categories,
  transaction,
  onClose,
}: EditTransactionDialogProps) {
  const form = useForm(draftOf(transaction));
  const { draft, from, change } = form;
  const saving = useChangeTransaction(transaction.ledger_id, { form });
  const account = accountById(accounts, draft.accountId);
  const currency = account?.balance.currency_code;
  const entryOf = (typed: TransactionDraft) => entryOfDraft(typed, accounts, transaction.timestamp);
  const entry = entryOf(draft);

  return (
    <FormDialog
      open
      title="Edit transaction"
      submitLabel="Save transaction"
      canSubmit={entry !== null}
      saving={saving}
      failed="Could not record the transaction."
      onSubmit={() => entry && saving.mutate({ from: entryOf(from) ?? {}, to: entry }, onClose)}
      onClose={onClose}
    >
      <FormField label="Type">
        <Select
          options={[
            { value: 'expense', label: 'Expense' },
            { value: 'income', label: 'Income' },
            { value: 'transfer', label: 'Transfer' },
          ]}
          value={draft.kind}
          onChange={(kind) => change({ kind })}
        />
      </FormField>
      <FormField label={draft.kind === 'transfer' ? 'From account' : 'Account'}>
        <Select
          placeholder="Choose an account"
          options={accounts.map(({ id, name, balance }) => ({
            value: String(id),
            label: `${name} (${balance.currency_code})`,
          }))}
          value={account ? draft.accountId : ''}
          onChange={(accountId) => change(choiceOfAccount(accountId))}
        />
      </FormField>
      {draft.kind === 'transfer' && (
        <FormField label="To account" hint="Transfers use accounts with the same currency.">
          <Select
            placeholder="Choose a destination"
            options={destinationOptions(accounts, account)}
            value={draft.destinationId}
            onChange={(destinationId) => change({ destinationId })}
          />
        </FormField>
      )}
      <FormField label={currency ? `Amount (${currency})` : 'Amount'}>
        <NumberInput
          placeholder="0.00"
          value={draft.amount}
          onChange={(amount) => change({ amount })}
        />
      </FormField>
      {draft.kind !== 'transfer' && (
        <FormField label="Category">
          <Select
            options={categoryOptions(categories, account)}
            value={draft.categoryId}
            onChange={(categoryId) => change({ categoryId })}
          />
        </FormField>
      )}
      <FormField label="Description">
        <TextInput
          maxLength={255}
          value={draft.description}
          onChange={(description) => change({ description })}
        />
      </FormField>
      <FormField label="Date">
        <DateInput value={draft.day} onChange={(day) => change({ day })} />
      </FormField>
    </FormDialog>
  );
}

function draftOf(transaction: WalletTransaction): TransactionDraft {
  const textOf = (id: number | null | undefined) => (id == null ? '' : String(id));
  return {
    kind: transaction.kind,
    accountId: textOf(transaction.account_id),
    destinationId: textOf(transaction.destination_id),
    categoryId: textOf(transaction.category_id),
    amount: transaction.amount.amount,
    description: transaction.description,
    day: transactionDay(transaction),
  };
}
