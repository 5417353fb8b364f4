import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { IconField } from '#/ui/iconPicker/IconField.tsx';
import { Select, type SelectOption } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { type NewAccount, type NewGoal, useAddToWallet } from './client.ts';
import { type AccountType, parseWalletAmount } from './records.ts';

export interface NewWalletAccountDialogProps {
  kind: 'account' | 'goal';
  onClose: () => void;
}

/** Creates an account, or a savings goal with the account behind it. */
export function NewWalletAccountDialog({ kind, onClose }: NewWalletAccountDialogProps) {
  const form = useForm(emptyDraft, { keptAs: `new wallet ${kind}` });
  const { draft, change } = form;
  const isGoal = kind === 'goal';
  const creating = useAddToWallet(isGoal ? 'goals' : 'accounts', { form });
  const { amount: typed, account_type, ...shared } = { ...draft, name: draft.name.trim() };
  const amount = parseWalletAmount(typed) ?? '';

  return (
    <FormDialog
      open
      title={isGoal ? 'New savings goal' : 'New account'}
      description={
        isGoal
          ? 'A separate savings account keeps track of the money you set aside.'
          : 'Start at zero, then record income or expenses.'
      }
      submitLabel={isGoal ? 'Create goal' : 'Create account'}
      canSubmit={shared.name !== '' && (!isGoal || amount !== '')}
      saving={creating}
      onSubmit={() =>
        creating.mutate({ ...shared, ...(isGoal ? { amount } : { account_type }) }, onClose)
      }
      onClose={onClose}
    >
      <FormField label="Name">
        <TextInput
          maxLength={isGoal ? 32 : 100}
          value={draft.name}
          onChange={(name) => change({ name })}
        />
      </FormField>
      <IconField
        label="Icon & color"
        context="wallet"
        fallback={isGoal ? 'icon:piggy-bank' : 'icon:landmark'}
        icon={draft.icon}
        color={draft.color}
        allowRemove
        onChange={change}
      />
      {isGoal ? (
        <FormField label="Target amount">
          <NumberInput
            placeholder="1000.00"
            value={typed}
            onChange={(target) => change({ amount: target })}
          />
        </FormField>
      ) : (
        <FormField label="Account type">
          <Select
            options={accountTypes}
            value={account_type}
            onChange={(type) => change({ account_type: type })}
          />
        </FormField>
      )}
      <FormField label="Currency">
        <Select
          options={currencies}
          value={draft.currency}
          onChange={(currency) => change({ currency })}
        />
      </FormField>
    </FormDialog>
  );
}

const emptyDraft: NewAccount & NewGoal = {
  name: '',
  icon: null,
  color: null,
  account_type: 'bank',
  amount: '',
  currency: 'EUR',
};

const accountTypes: SelectOption<AccountType>[] = [
  { value: 'bank', label: 'Bank account' },
  { value: 'cash', label: 'Cash' },
  { value: 'credit', label: 'Credit card' },
];

const currencies = [
  { value: 'EUR', label: 'EUR — Euro' },
  { value: 'USD', label: 'USD — US dollar' },
  { value: 'GBP', label: 'GBP — Pound sterling' },
];
