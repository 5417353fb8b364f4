/*
 * Keeps a user's shopping things in the store and works out, whenever one is returned, what
 * depends on the time, its purchases and Wallet. Options and purchases are part of the thing's
 * record, so changing an option saves the whole thing with a new list. New things are saved by
 * `add` and later changes by `change`, and both return the result through `shown`. Methods that
 * change a thing start from `stored`, while checks on an option go through `get`, because they
 * need the derived state.
 */
import { randomUUID } from 'node:crypto';
import {
  type NewOption,
  type NewThing,
  type QuestionAnswer,
  type ShoppingOption,
  type ShoppingThing,
  yourLink,
} from '#/apps/shopping/records.ts';
import { found, Refusal, type Services } from '../family.ts';
import type { Records } from '../store.ts';
import { Wallet } from '../wallet/wallet.ts';

/**
 * The question isn't stored because it changes as time passes, without any write. The options'
 * `picked` and the purchases' `expense_id` are stored, but `shown` works them out again.
 */
export interface StoredThing extends Omit<ShoppingThing, 'waiting_question'> {
  /** When the user last answered a question about it. */
  answered_at?: string;
}

const dayLength = 86_400_000;
const readsNoShops = 'The small server reads no shops, so a link stays without a price.';

/** A user's things with their options. Every change returns the whole thing. */
export class Things {
  private readonly services: Services;
  private readonly records: Records<StoredThing>;
  private readonly wallet: Wallet;

  constructor(services: Services, owner: string) {
    this.services = services;
    this.records = services.store.records('shopping-things', owner);
    this.wallet = new Wallet(services.store, owner);
  }

  /** The newest first. */
  list(): ShoppingThing[] {
    // The store returns a new array, so sorting it in place leaves the stored order alone.
    // Instants from toISOString sort as text in the order of time.
    return this.records
      .list()
      .sort((one, other) => other.created_at.localeCompare(one.created_at))
      .map((thing) => this.shown(thing));
  }

  get(id: string): ShoppingThing {
    return this.shown(this.stored(id));
  }

  /**
   * The record as it was saved. It is frozen, so a change has to build a copy.
   */
  stored(id: string): StoredThing {
    return found(this.records.get(id), 'Thing');
  }

  create({ initial_option, ...given }: NewThing): ShoppingThing {
    // The thing is saved first, because `addOption` reads it from the store by its id. The option
    // is kept out of `given`, or it would be stored as a field of the thing.
    const thing = this.add(given);
    return initial_option ? this.addOption(thing.uuid, initial_option) : thing;
  }

  /**
   * The given fields come last and replace the defaults, so a caller can set its own id, stage or
   * dates. The record is saved under the id that results.
   */
  add(given: Pick<StoredThing, 'title' | 'kind'> & Partial<StoredThing>): ShoppingThing {
    const now = this.now();
    const thing: StoredThing = {
      uuid: randomUUID(),
      stage: 'looking',
      icon: null,
      quantity: null,
      amount: null,
      your_price: null,
      lines: [],
      not_like: [],
      options: [],
      purchases: [],
      picked_option: null,
      top_question: null,
      top_question_reason: null,
      no_prices_reason: null,
      search_url: null,
      search_shop: null,
      chat_session_ids: [],
      stage_since: now,
      created_at: now,
      updated_at: now,
      ...given,
    };
    return this.shown(this.records.save(thing.uuid, thing));
  }

  change(id: string, changes: Partial<StoredThing>): ShoppingThing {
    const before = this.stored(id);
    const now = this.now();
    // Sending the present stage again doesn't count as a move, so the time spent in that stage
    // keeps running.
    const moves = changes.stage !== undefined && changes.stage !== before.stage;
    // The order matters: a `stage_since` in the changes wins over the one set here, and nothing in
    // the changes can override `updated_at`.
    const thing = { ...before, ...(moves && { stage_since: now }), ...changes, updated_at: now };
    // This looks at the merged thing, so one change may bring both the stage and its first
    // purchase. Taking away the last purchase while the stage stays bought is refused as well.
    if (thing.stage === 'bought' && thing.purchases.length === 0) {
      throw new Refusal(422, 'A thing is bought by recording a purchase.');
    }
    return this.shown(this.records.save(id, thing));
  }

  answer(id: string, answer: QuestionAnswer): ShoppingThing {
    const { stage } = this.stored(id);
    // It may have been bought on another device while the question was on screen.
    if (stage === 'bought') return this.get(id);
    // "Not yet" maps to the present stage, so `stage_since` stays as it is and only `answered_at`
    // starts the wait again.
    const next = {
      not_yet: stage,
      keep_looking: 'looking',
      later: 'later',
      drop: 'dropped',
    } as const;
    return this.change(id, { stage: next[answer], answered_at: this.now() });
  }

  addOption(id: string, { name, shop, link }: NewOption): ShoppingThing {
    const option = this.newOption({
      name,
      shop: shop ?? null,
      link: link ?? null,
      description: link ? yourLink : null,
    });
    // The reason is only touched when there is a link. An option without one leaves the reason of
    // an earlier option in place.
    return this.change(id, {
      options: [...this.stored(id).options, option],
      ...(link && { no_prices_reason: readsNoShops }),
    });
  }

  /**
   * Builds an option without saving it; the caller has to put it into a thing. Given fields
   * replace the defaults.
   */
  newOption(given: Pick<ShoppingOption, 'name'> & Partial<ShoppingOption>): ShoppingOption {
    return {
      uuid: randomUUID(),
      state: 'found',
      picked: false,
      price: null,
      price_read_at: null,
      price_source: null,
      shop: null,
      shop_count: null,
      link: null,
      photo_url: null,
      description: null,
      lines: [],
      liked_note: null,
      ruled_out_reason: null,
      pack_size: null,
      pack_unit: null,
      price_readings: [],
      created_at: this.now(),
      ...given,
    };
  }

  pick(id: string, optionId: string): ShoppingThing {
    // Called for its refusals: an unknown, ruled out or bought option stops here, before anything
    // is saved.
    this.openOption(id, optionId);
    // `stage_since` is set explicitly because selecting another option while the thing is already
    // ready is no change of stage, yet the three days should start again.
    return this.change(id, { picked_option: optionId, stage: 'ready', stage_since: this.now() });
  }

  favour(id: string, optionId: string, favourite: boolean): ShoppingThing {
    const options = this.optionsWith(id, optionId, { state: favourite ? 'favourite' : 'found' });
    return this.change(id, { options });
  }

  ruleOut(id: string, optionId: string, reason: string | null): ShoppingThing {
    const { picked_option, stage } = this.stored(id);
    const wasPicked = picked_option === optionId;
    // Only a ready thing goes back to looking. One put off for later loses its selected option but
    // stays put off.
    return this.change(id, {
      options: this.optionsWith(id, optionId, { state: 'ruled_out', ruled_out_reason: reason }),
      picked_option: wasPicked ? null : picked_option,
      stage: wasPicked && stage === 'ready' ? 'looking' : stage,
    });
  }

  private optionsWith(id: string, optionId: string, changes: Partial<ShoppingOption>) {
    // The copy comes from the shown option, so it carries a derived `picked` into the store. That
    // has no effect, as `shown` replaces it.
    const changed = { ...this.openOption(id, optionId), ...changes };
    return this.stored(id).options.map((option) => (option.uuid === optionId ? changed : option));
  }

  private openOption(id: string, optionId: string): ShoppingOption {
    // This needs `get`, not `stored`: an option counts as bought when a purchase names it, and
    // that is only worked out in `shown`.
    const { options } = this.get(id);
    const option = found(
      options.find(({ uuid }) => uuid === optionId),
      'Option',
    );
    if (option.state === 'ruled_out' || option.state === 'bought') {
      throw new Refusal(409, 'This option has been ruled out or bought.');
    }
    return option;
  }

  /** Adds everything that depends on the time, the selected option, the purchases and Wallet. */
  private shown(stored: StoredThing): ShoppingThing {
    const { answered_at, ...thing } = stored;
    // Purchases without an option add null to the set, which matches no option's id. Being bought
    // takes precedence over the stored state.
    const bought = new Set(thing.purchases.map(({ option_id }) => option_id));
    return {
      ...thing,
      waiting_question: this.questionAbout(stored),
      options: thing.options.map((option) => ({
        ...option,
        picked: option.uuid === thing.picked_option,
        state: bought.has(option.uuid) ? 'bought' : option.state,
      })),
      purchases: thing.purchases.map((purchase) => ({
        ...purchase,
        expense_id: this.wallet.transaction(purchase.expense_id ?? '')?.ledger_id ?? null,
      })),
    };
  }

  private questionAbout(thing: StoredThing): ShoppingThing['waiting_question'] {
    // Until the first answer, the wait is counted from the start of the stage.
    const { stage, picked_option, stage_since, updated_at, answered_at = stage_since } = thing;
    if (stage === 'bought' || stage === 'dropped') return null;
    const now = this.services.now().getTime();
    const daysSince = (instant: string) => (now - Date.parse(instant)) / dayLength;
    // The smaller number belongs to the later event. Ready for 5 days but answered 1 day ago gives
    // 1, so no question yet.
    const waited = Math.min(daysSince(stage_since), daysSince(answered_at));
    if (stage === 'ready' && picked_option && waited >= 3) return 'bought';
    // Any saved change restarts these thirty days, an answer included, because `change` sets
    // `updated_at`.
    return daysSince(updated_at) >= 30 ? 'still' : null;
  }

  private now(): string {
    return this.services.now().toISOString();
  }
}
