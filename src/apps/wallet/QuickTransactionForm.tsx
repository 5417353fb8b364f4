/*
 * Records a new expense, income or transfer from one row of fields, with a small form beside it
 * for adding a category. The chosen kind lives apart from the rest of the draft and names the kept
 * form in use; the two are joined on each render into a draft, from which the entry to send is
 * derived. While there is no entry, the submit button is disabled and submitting does nothing. The
 * starting kind comes from the address or from a kept form, the starting account from device
 * storage, which is written again after a save.
 */
import { type FormEvent, type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { useSearchParams } from 'react-router';
import { useCurrentUser } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { useToday } from '#/ui/dates/useNow.ts';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { useKeptForms } from '#/ui/fields/keptForms.ts';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Select, type SelectOption } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { takeFreeFocus } from '#/ui/kit/whenDrawn.ts';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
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
  withOwnCategory,
} from './transactionDraft.ts';

export interface QuickTransactionFormProps {
  /** Never empty. */
  accounts: readonly WalletAccount[];
  categories: readonly WalletCategory[];
}

/** The one-line form in which most transactions are recorded. */
export function QuickTransactionForm({ accounts, categories }: QuickTransactionFormProps) {
  const { storage } = usePlatform();
  // The user's id is part of the key, so people who share a device don't start with one another's
  // account.
  const lastAccountKey = `wallet:last-account:${useCurrentUser()?.id}`;
  const amountBox = useRef<HTMLInputElement>(null);
  const today = useToday();
  const [kind, chooseKind, isAsked] = useKind();
  // The initialiser runs on the first render alone. A later save that stores another account
  // therefore doesn't move the choice in a form that is already open.
  const [firstAccountId] = useState(() =>
    startAccountId(accounts, storage.local.get(lastAccountKey)),
  );
  // The kind is left out of these values because `useKind` holds it. It goes into the kept name
  // instead, such as "new income", so switching the kind also switches which kept form is meant.
  // `nextKeeps` lists what a series of entries tends to share; amount and description are not in
  // it.
  const form = useForm<Omit<TransactionDraft, 'kind'>>(
    {
      accountId: firstAccountId,
      destinationId: '',
      categoryId: '',
      amount: '',
      description: '',
      day: today,
    },
    {
      keptAs: keptAs(kind),
      staysOpen: true,
      nextKeeps: ['accountId', 'destinationId', 'categoryId', 'day'],
    },
  );
  const { change } = form;
  // The fields below and the entry read this joined draft, not `form.draft`, so what is shown and
  // what is sent come from the same values. It is derived again on each render and not stored.
  const draft = withOwnCategory({ ...form.draft, kind }, categories);
  const account = accountById(accounts, draft.accountId);
  // Falsy for as long as the draft can't be turned into something to send. Both the button and
  // `submit` depend on it.
  const entry = entryOfDraft(draft, accounts);
  const recording = useRecordTransaction({
    form,
    // Stored as text, the form in which `startAccountId` hands it to `accountById` at the next
    // opening.
    onSaved: ({ account_id }) => storage.local.set(lastAccountKey, String(account_id)),
  });

  // Runs after the first render and again when `isAsked` changes. Choosing a kind by hand removes
  // the parameter, which makes `isAsked` false, so the focus then stays on the kind.
  useEffect(() => {
    // From Home, what is typed next is the amount.
    if (isAsked) takeFreeFocus(amountBox.current);
  }, [isAsked]);

  // The browser would load a new page on submit if the default were not prevented, and this has to
  // come before the early return. The focus goes back to the amount without waiting for the
  // answer, so the next entry can be typed at once.
  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (!entry) return;
    recording.mutate(entry);
    amountBox.current?.focus();
  };

  return (
    <form aria-label="Quick transaction" className={styles.form} onSubmit={submit}>
      <div className={styles.entry}>
        <Select aria-label="Transaction type" options={kinds} value={kind} onChange={chooseKind} />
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
        {kind === 'transfer' ? (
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
        {kind !== 'transfer' && account && <NewCategory account={account} />}
        <CancelButton form={form} size="sm" />
      </div>
      <SaveFailure saving={recording}>Could not add this transaction.</SaveFailure>
    </form>
  );
}

/**
 * The order is that of the options on screen. `useKind` also goes through this list to find kept
 * forms, so a kind missing here could be neither chosen nor brought back.
 */
const kinds: SelectOption<TransactionKind>[] = [
  { value: 'expense', label: '− Out' },
  { value: 'income', label: '+ In' },
  { value: 'transfer', label: '→ Move' },
];

/**
 * Used both to name the form and to look for the one begun last. The two must agree, or a begun
 * entry would not be found again.
 */
const keptAs = (kind: TransactionKind) => `new ${kind}` as const;

/** The kind that a link asks for, or else that of the entry that was begun last. */
function useKind() {
  const [params, setParams] = useSearchParams();
  const { lastOf } = useKeptForms();
  const [kind, setKind] = useState<TransactionKind>(() => {
    // `?entry=income` gives income, and other non-empty values give expense, even `transfer`. A
    // missing or empty value goes on to the kept forms.
    const asked = params.get('entry');
    if (asked) return asked === 'income' ? 'income' : 'expense';
    const begun = lastOf(kinds.map(({ value }) => keptAs(value)));
    // Turns the kept name back into its kind: "new transfer" gives transfer. With no begun form
    // nothing matches, and the form starts as an expense.
    return kinds.find(({ value }) => keptAs(value) === begun)?.value ?? 'expense';
  });
  // Setting `{}` drops the whole query, not just `entry`. It replaces the history entry, so Back
  // doesn't return to the address that asked for a kind.
  const choose = (chosen: TransactionKind) => {
    setKind(chosen);
    // From here on, the link no longer says what the page is opened for.
    if (params.has('entry')) setParams({}, { replace: true });
  };
  return [kind, choose, params.has('entry')] as const;
}

/** The account used last if it still exists, otherwise an everyday one. */
function startAccountId(accounts: readonly WalletAccount[], lastId: string | null): string {
  // Tried in this order: the stored id, the first account of kind `spending`, then the first of
  // the list. If "7" is stored but account 7 is gone, the second step decides. The empty string is
  // left for an empty list, which the props rule out.
  const account =
    accountById(accounts, lastId ?? '') ??
    accounts.find(({ kind }) => kind === 'spending') ??
    accounts[0];
  return account ? String(account.id) : '';
}

/**
 * Sits inside the transaction form, and HTML forms can't be nested, so it has no form element of
 * its own: the button and the Enter key both call `create`. The kept name holds the account id, so
 * a name typed for one account isn't carried over to another.
 */
function NewCategory({ account }: { account: WalletAccount }) {
  const form = useForm({ name: '' }, { keptAs: `new category of ${account.id}`, staysOpen: true });
  const { name } = form.draft;
  const nameBox = useRef<HTMLInputElement>(null);
  const creating = useAddToWallet('categories', { form });
  const create = () => {
    // The button is disabled for a blank name, but Enter gets here without it. The name is sent
    // trimmed: " Food " becomes "Food".
    if (!name.trim()) return;
    creating.mutate({ account_id: account.id, name: name.trim() });
    nameBox.current?.focus();
  };
  const createOnEnter = (event: KeyboardEvent) => {
    // While an input method is composing, Enter accepts the composed text, as in Japanese, and
    // must not create a category yet.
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
            ref={nameBox}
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
          <CancelButton form={form} size="sm" />
        </div>
      </Disclosure>
      <SaveFailure saving={creating} className={styles.categoryFailure}>
        Could not add the category.
      </SaveFailure>
    </>
  );
}
