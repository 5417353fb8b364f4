import { type FormEvent, type KeyboardEvent, useRef, useState } from 'react';
import { useCurrentUser } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { useToday } from '#/ui/dates/useNow.ts';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Select, type SelectOption } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';
import { useAddToWallet, useRecordTransaction } from './client.ts';
import styles from './QuickTransactionForm.module.css';
import type { TransactionKind, WalletAccount, WalletCategory } from './records.ts';
import {
  accountById,
  categoryOptions,
  choiceOfAccount,
  destinationOptions,
  entryOfDraft,
  type TransactionDraft,
} from './transactionDraft.ts';

export interface QuickTransactionFormProps {
  /** Never empty. */
  accounts: readonly WalletAccount[];
  categories: readonly WalletCategory[];
  startKind: 'expense' | 'income';
}

/** The one-line form in which most transactions are recorded. */
export function QuickTransactionForm({
  accounts,
  categories,
  startKind,
}: QuickTransactionFormProps) {
  const { storage } = usePlatform();
  const lastAccountKey = `wallet:last-account:${useCurrentUser()?.id}`;
  const amountBox = useRef<HTMLInputElement>(null);
  const today = useToday();
  const [start, setStart] = useState<TransactionDraft>(() => ({
    kind: startKind,
    accountId: startAccountId(accounts, storage.local.get(lastAccountKey)),
    destinationId: '',
    categoryId: '',
    amount: '',
    description: '',
    day: '',
  }));
  // Today, unless a day was chosen; also on a page that was left open overnight.
  const form = useForm(
    { ...start, day: start.day || today },
    { keptAs: 'new transaction', staysOpen: true },
  );
  const { draft, change } = form;
  const account = accountById(accounts, draft.accountId);
  const entry = entryOfDraft(draft, accounts);
  const recording = useRecordTransaction({
    form,
    onSaved: ({ account_id }) => storage.local.set(lastAccountKey, String(account_id)),
  });

  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (!entry) return;
    recording.mutate(entry);
    // The next entry starts with the same choices while the page is open.
    const day = draft.day === today ? '' : draft.day;
    setStart({ ...draft, amount: '', description: '', day });
    amountBox.current?.focus();
  };

  return (
    <form aria-label="Quick transaction" className={styles.form} onSubmit={submit}>
      <div className={styles.entry}>
        <Select
          aria-label="Transaction type"
          options={kinds}
          value={draft.kind}
          onChange={(kind) => change({ kind })}
        />
        <NumberInput
          ref={amountBox}
          aria-label="Amount"
          placeholder={account?.balance.currency_code ?? '0.00'}
          value={draft.amount}
          onChange={(amount) => change({ amount })}
        />
        <TextInput
          aria-label="Description"
          maxLength={255}
          placeholder="What was it for?"
          value={draft.description}
          onChange={(description) => change({ description })}
        />
        <Select
          aria-label="Account"
          options={accounts.map(({ id, name, balance }) => ({
            value: String(id),
            label: `${name} · ${balance.currency_code}`,
          }))}
          value={draft.accountId}
          onChange={(accountId) => change(choiceOfAccount(accountId))}
        />
        <Button type="submit" disabled={!entry} loading={recording}>
          Add
        </Button>
      </div>
      <div className={styles.details}>
        {draft.kind === 'transfer' ? (
          <Select
            aria-label="Transfer to"
            size="sm"
            placeholder="Transfer to…"
            options={destinationOptions(accounts, account)}
            value={draft.destinationId}
            onChange={(destinationId) => change({ destinationId })}
          />
        ) : (
          <Select
            aria-label="Category"
            size="sm"
            options={categoryOptions(categories, account)}
            value={draft.categoryId}
            onChange={(categoryId) => change({ categoryId })}
          />
        )}
        <DateInput
          aria-label="Date"
          size="sm"
          value={draft.day}
          onChange={(day) => change({ day })}
        />
        {draft.kind !== 'transfer' && account && <NewCategory account={account} />}
      </div>
      <WriteFailure write={recording}>Could not add this transaction.</WriteFailure>
    </form>
  );
}

const kinds: SelectOption<TransactionKind>[] = [
  { value: 'expense', label: '− Out' },
  { value: 'income', label: '+ In' },
  { value: 'transfer', label: '→ Move' },
];

/** The account used last if it still exists, otherwise an everyday one. */
function startAccountId(accounts: readonly WalletAccount[], lastId: string | null): string {
  const account =
    accountById(accounts, lastId ?? '') ??
    accounts.find(({ kind }) => kind === 'spending') ??
    accounts[0];
  return account ? String(account.id) : '';
}

function NewCategory({ account }: { account: WalletAccount }) {
  const form = useForm({ name: '' }, { staysOpen: true });
  const { name } = form.draft;
  const creating = useAddToWallet('categories', { form });
  const create = () => {
    if (name.trim()) creating.mutate({ account_id: account.id, name: name.trim() });
  };
  const createOnEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
    // Enter would submit the transaction form around this box.
    event.preventDefault();
    create();
  };

  return (
    <>
      <Disclosure summary="+ Category" className={styles.newCategory}>
        <div className={styles.newCategoryRow}>
          <TextInput
            aria-label="New category name"
            placeholder="New category name"
            size="sm"
            maxLength={32}
            value={name}
            onChange={(typed) => form.change({ name: typed })}
            onKeyDown={createOnEnter}
          />
          <Button
            size="sm"
            variant="ghost"
            disabled={!name.trim()}
            loading={creating}
            onClick={create}
          >
            Create category
          </Button>
        </div>
      </Disclosure>
      <WriteFailure write={creating} className={styles.categoryFailure}>
        Could not add the category.
      </WriteFailure>
    </>
  );
}
