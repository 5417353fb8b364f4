/*
 * Records purchases inside the thing they belong to and keeps one expense in Wallet in step with
 * each. Adding and changing both go through `booked`, which checks the body and builds the
 * purchase, and then `book`, which writes, changes or removes the expense. The purchase holds the
 * expense's ledger id, which is how a later change finds it again.
 */
import { randomUUID } from 'node:crypto';
import { centsOf, currencyOf } from '#/apps/shopping/prices.ts';
import type { PurchaseBody, ShoppingPurchase, ShoppingThing } from '#/apps/shopping/records.ts';
import { found, Refusal, type Services } from '../family.ts';
import { Wallet } from '../wallet/wallet.ts';
import { type StoredThing, Things } from './things.ts';

/** Purchases, and the expense in Wallet for each. */
export class Purchases {
  private readonly things: Things;
  private readonly wallet: Wallet;

  constructor(services: Services, owner: string) {
    this.things = new Things(services, owner);
    this.wallet = new Wallet(services.store, owner);
  }

  /**
   * `booked` runs before the thing is changed, so a refused body leaves the thing as it was.
   */
  add(thingId: string, body: PurchaseBody): ShoppingThing {
    const thing = this.things.stored(thingId);
    return this.things.change(thingId, {
      stage: 'bought',
      purchases: [...thing.purchases, this.booked(thing, body)],
      // From now on, the thing represents the bought option.
      picked_option: body.option_id,
    });
  }

  change(thingId: string, purchaseId: string, body: PurchaseBody): ShoppingThing {
    const thing = this.things.stored(thingId);
    // The earlier purchase is passed along, so that the new version keeps its id and its expense.
    const changed = this.booked(thing, body, purchaseOf(thing, purchaseId));
    const purchases = thing.purchases.map((one) => (one.uuid === purchaseId ? changed : one));
    return this.things.change(thingId, { purchases });
  }

  /** Creates a new thing with exactly what was bought, selected and ready to buy. */
  buyAgain(thingId: string, purchaseId: string): ShoppingThing {
    const thing = this.things.stored(thingId);
    const { option_id, what, shop, paid, on } = purchaseOf(thing, purchaseId);
    // Without a price paid this is null, and spreading null adds nothing.
    const typed = paid && {
      price: paid,
      price_source: 'typed',
      price_read_at: `${on}T12:00:00.000Z`,
    };
    // Starts from the bought option if the thing still has it, otherwise from the purchase itself.
    // The new id and the state come last, so a favourite is copied as merely found.
    const option = this.things.newOption({
      ...(thing.options.find(({ uuid }) => uuid === option_id) ?? { name: what, shop, ...typed }),
      uuid: randomUUID(),
      state: 'found',
    });
    const { title, icon, lines, not_like, quantity } = thing;
    return this.things.add({
      title,
      icon,
      lines,
      not_like,
      quantity,
      kind: 'item',
      stage: 'ready',
      options: [option],
      picked_option: option.uuid,
    });
  }

  /**
   * Both checks throw before Wallet is touched. `before` is given only when an existing purchase
   * changes.
   */
  private booked(thing: StoredThing, body: PurchaseBody, before?: ShoppingPurchase) {
    if (body.option_id !== null && !thing.options.some(({ uuid }) => uuid === body.option_id)) {
      throw new Refusal(422, 'This option is not known.');
    }
    const account =
      body.account_id === null
        ? undefined
        : found(
            this.wallet.accounts().find(({ id }) => id === body.account_id),
            'Account',
          );
    const purchase: ShoppingPurchase = {
      send_back_until: null,
      source_chat: null,
      ...body,
      note: body.note || null,
      uuid: before?.uuid ?? randomUUID(),
      thing_id: thing.uuid,
      account_name: account?.name ?? '',
      expense_id: before?.expense_id ?? null,
    };
    // Changing a note or a return date must not undo edits to the expense in Wallet.
    if (before && moneyOf(before) === moneyOf(purchase)) return purchase;
    return { ...purchase, expense_id: this.book(purchase, account?.balance.currency_code) };
  }

  private book(purchase: ShoppingPurchase, accountCurrency: string | undefined) {
    const { paid, account_id, expense_id, what, on, thing_id } = purchase;
    // An expense needs a price above 0 and an account in the same currency: 82.00 GBP paid from a
    // EUR account gets none. If a change leads here, the old expense is removed and the link to it
    // is dropped, so a later change back books a new one.
    if (!paid || !centsOf(paid) || account_id === null || currencyOf(paid) !== accountCurrency) {
      if (expense_id !== null) this.wallet.setRemoved(expense_id, true);
      return null;
    }
    const entry = {
      account_id,
      kind: 'expense',
      amount: paid.amount,
      description: what,
      timestamp: `${on}T12:00:00.000Z`,
    } as const;
    // One that was removed in Wallet stays removed.
    const before = expense_id === null ? undefined : this.wallet.transaction(expense_id);
    if (!before) return this.wallet.addTransaction(entry, thing_id).ledger_id;
    // A category belongs to one account.
    const category_id = before.account_id === account_id && before.category_id;
    // The ledger id is returned again, since the caller stores whatever comes back. The category
    // is passed only if there is one and the account stayed the same.
    return this.wallet.changeTransaction(before.id, {
      ...entry,
      ...(category_id && { category_id }),
    }).ledger_id;
  }
}

const purchaseOf = ({ purchases }: StoredThing, id: string) =>
  found(
    purchases.find(({ uuid }) => uuid === id),
    'Purchase',
  );

/**
 * The fields that the expense is made from, as one text to compare. Amounts count in cents, so
 * writing 12.5 as 12.50 is no change. A new field in the expense must be added here too, or
 * editing it would not reach Wallet.
 */
const moneyOf = ({ paid, account_id, on, what }: ShoppingPurchase) =>
  JSON.stringify([paid && centsOf(paid), currencyOf(paid), account_id, on, what]);
