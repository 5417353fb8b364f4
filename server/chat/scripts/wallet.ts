/*
 * Records an expense from a sentence such as the example below. The reply parses the amount and
 * purpose, picks an account, shows the balances, and then checks and saves the transaction in a
 * second step. Problems are thrown inside that step, so that the final message can give its error.
 */
import { capitalised } from '#/ui/kit/texts.ts';
import { Refusal } from '../../family.ts';
import { entry } from '../../wallet/bodies.ts';
import { Wallet } from '../../wallet/wallet.ts';
import { call, type Script, say, think } from '../script.ts';

/**
 * The part between amount and "on", "for" or "at" may be a currency word, as in "12 euros on
 * flowers", and is ignored.
 */
const expense = /\b(?:spent|paid)\s+[€$£]?(\d+(?:[.,]\d\d?)?)\s*\S*?\s+(?:on|for|at)\s+(.+)/i;

/** Really records an expense, on the first account. */
export const recordExpense: Script = {
  example: 'I spent 12.50 on flowers',
  fits: ({ text }) => expense.test(text),
  *reply({ services, owner, text }) {
    const [, typed = '', what = ''] = expense.exec(text) ?? [];
    // Accepts a decimal comma and always writes two decimals: "8,5" becomes "8.50".
    const amount = Number(typed.replace(',', '.')).toFixed(2);
    const title = capitalised(what).replace(/[.!]$/, '');
    const wallet = new Wallet(services.store, owner);
    // May be undefined, which the second step turns into a refusal.
    const account = wallet.accounts().find(({ kind }) => kind === 'spending');

    yield think(`An expense of ${amount}. It names no account, so the first one takes it.`);
    yield call('get_wallet_overview', {}, () => ({
      output: {
        accounts: wallet.accounts().map(({ name, balance }) => ({ name, balance: balance.amount })),
      },
    }));
    const step = yield call('record_transaction', { title, amount, kind: 'expense' }, () => {
      if (!account) throw new Refusal(422, 'Wallet has no account yet.');
      // The entry is checked before anything is written, and the first problem found becomes the
      // message.
      const { data, error } = entry.safeParse({
        account_id: account.id,
        kind: 'expense',
        amount,
        description: title,
        timestamp: services.now().toISOString(),
      });
      if (!data) throw new Refusal(422, `${error.issues[0]?.message}.`);
      const id = String(wallet.addTransaction(data).id);
      return {
        output: { id, amount },
        item: { kind: 'transaction', action: 'created', id, title, href: '/wallet' },
      };
    });
    // The accounts are read again, because the one found above still has the balance from before
    // the expense.
    const balance = wallet.accounts().find(({ id }) => id === account?.id)?.balance;
    yield say(
      step?.status === 'ok' && balance
        ? `I recorded **${amount} ${balance.currency_code}** for “${title}”. ${account?.name} now holds ${balance.amount} ${balance.currency_code}.`
        : `I could not record that. ${step?.error}`,
    );
  },
};
