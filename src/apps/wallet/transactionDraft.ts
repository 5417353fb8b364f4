import { isUnsaved } from '#/platform/randomId.ts';
import { isCalendarDay } from '#/ui/dates/dates.ts';
import type { SelectOption } from '#/ui/kit/Select.tsx';
import {
  parseWalletAmount,
  type TransactionEntry,
  type TransactionKind,
  timestampOfDay,
  transferDestinations,
  type WalletAccount,
  type WalletCategory,
} from './records.ts';

/** A transaction as it is being typed. Ids are the values of their selects; empty means none. */
export interface TransactionDraft {
  kind: TransactionKind;
  accountId: string;
  destinationId: string;
  categoryId: string;
  amount: string;
  description: string;
  day: string;
}

/** The transaction that the draft describes, or null while something is missing. `stored` is its time so far. */
export function entryOfDraft(
  draft: TransactionDraft,
  accounts: readonly WalletAccount[],
  stored?: string,
): TransactionEntry | null {
  const account = accountById(accounts, draft.accountId);
  const amount = parseWalletAmount(draft.amount);
  const description = draft.description.trim();
  if (!account || !amount || !description || !isCalendarDay(draft.day)) return null;
  const entry = {
    account_id: account.id,
    kind: draft.kind,
    amount,
    description,
    timestamp: timestampOfDay(draft.day, stored),
  };
  if (draft.kind !== 'transfer') {
    return draft.categoryId ? { ...entry, category_id: Number(draft.categoryId) } : entry;
  }
  const destination = accountById(transferDestinations(accounts, account), draft.destinationId);
  return destination ? { ...entry, destination_id: destination.id } : null;
}

/** Categories and transfer destinations depend on the account, so both are reset with it. */
export function choiceOfAccount(accountId: string): Partial<TransactionDraft> {
  return { accountId, destinationId: '', categoryId: '' };
}

/** The draft may be older than the account that its form starts with. */
export function withOwnCategory(
  draft: TransactionDraft,
  categories: readonly WalletCategory[],
): TransactionDraft {
  const { categoryId, accountId } = draft;
  const isOwn = categories.some(
    ({ id, account_id }) => String(id) === categoryId && String(account_id) === accountId,
  );
  return isOwn ? draft : { ...draft, categoryId: '' };
}

export function accountById(
  accounts: readonly WalletAccount[],
  id: string,
): WalletAccount | undefined {
  return accounts.find((account) => String(account.id) === id);
}

export function destinationOptions(
  accounts: readonly WalletAccount[],
  source: WalletAccount | undefined,
): SelectOption[] {
  return transferDestinations(accounts, source).map(optionOf);
}

export function categoryOptions(
  categories: readonly WalletCategory[],
  account: WalletAccount | undefined,
): SelectOption[] {
  const own = categories.filter(({ account_id }) => account_id === account?.id);
  return [{ value: '', label: 'Uncategorised' }, ...own.map(optionOf)];
}

const optionOf = ({ id, name }: { id: number; name: string }) => ({
  value: String(id),
  label: name,
  disabled: isUnsaved(id),
});
