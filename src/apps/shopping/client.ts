/*
 * Reads things and months, and saves changes to them, drawing what is still on its way over what
 * was read. The read hooks hand their query to useAsLeft with a function that looks up changes and
 * additions by path. The save hooks build calls that carry such paths, so both sides must form
 * them with the same helpers. Saves of a thing pass through useSaveThing, which puts an answered
 * thing into the cache of its page and of the list.
 */
import { readData } from '#/api/appData.ts';
import { appSave } from '#/api/appSave.ts';
import { change, create, fieldsAt, mergeIntoNewest, recordSender } from '#/api/calls.ts';
import { type Edit, editTo } from '#/api/merging.ts';
import {
  addingAndSetting,
  attempt,
  type Call,
  changeSender,
  drawnAs,
  isOffline,
  listedIn,
  setting,
} from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { newLast, type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import { walletKey } from '#/apps/wallet/shared/client.ts';
import { monthStart } from '#/ui/dates/calendar.ts';
import {
  type ChosenStage,
  listedOption,
  listedPurchase,
  listedThing,
  type NewOption,
  type NewThing,
  type PriceAmount,
  type PurchaseBody,
  purchaseUpdateBody,
  type QuestionAnswer,
  type ShoppingMonth,
  type ShoppingOption,
  type ShoppingPurchase,
  type ShoppingThing,
  type ThingBody,
  thingUpdateBody,
  withAllLists,
} from './records.ts';

export const shopping = '/api/v1/wallet/shopping';
/**
 * The id is put in through serverPath, but below is appended as it stands. Callers with another id
 * in it must therefore build it with serverPath too, as purchasePath does.
 */
const pathOf = (thingId: string, below = '') => shopping + serverPath`/${thingId}` + below;

/** Below Wallet's key, so that a single prefix refetches both apps after a purchase. */
const shoppingKey = (user?: string, ...of: string[]) => [...walletKey, user, 'shopping', ...of];

/**
 * The user is part of the key, so the entries of two users stay apart in the cache.
 */
export const shoppingQuery = <Data>(
  of: string[],
  read: (context: { signal: AbortSignal }) => Promise<Data>,
  enabled?: boolean,
) => userQuery((user) => shoppingKey(user, ...of), read, enabled);

/** With the things that are on their way, the latest first. */
export const useShoppingThings = () => useAsLeft(thingsQuery(), thingsAsLeft, shopping);

/**
 * New things are built from the values that were sent and stand before the read ones. Each read
 * thing still goes through thingAsLeft for its own changes.
 */
const thingsAsLeft = (read: ShoppingThing[], onTheirWay: OnTheirWay) => [
  ...onTheirWay
    .added<NewThing>(shopping, read)
    .map(({ id, values }) => listedThing(values, id))
    .reverse(),
  ...read.map((one) => thingAsLeft(one, onTheirWay)),
];

/** With the options and purchases that are on their way. Its stage is for the server to say. */
function thingAsLeft(read: ShoppingThing, { changed, list }: OnTheirWay): ShoppingThing {
  // Without a change on its way there is nothing to lay over it, and the thing stays as it was
  // read.
  const thing = changed(read, pathOf(read.uuid)) ?? read;
  const { picked_option } = thing;
  // A pick on its way changes only picked_option of the thing, not the picked flags of its
  // options. They are worked out again here: if the pick goes from A to B, A gets false and B
  // true. Otherwise the flags stay as read.
  const isPickedAnew = picked_option !== read.picked_option;
  const options = list<ShoppingOption, NewOption>(read.options, {
    at: pathOf(read.uuid, '/options'),
    made: ({ id, values }) => listedOption(values, id),
    inOrder: newLast,
  });
  return {
    ...thing,
    options: options.map((one) =>
      isPickedAnew ? { ...one, picked: one.uuid === picked_option } : one,
    ),
    purchases: list<ShoppingPurchase, NewPurchase>(read.purchases, {
      at: newPurchases,
      pathOf: purchasePath,
      // The purchases on their way for all things share one path, so each thing takes its own by
      // thing_id and gives undefined for the rest.
      made: ({ id, values }) =>
        values.thing_id === read.uuid ? listedPurchase(values, id) : undefined,
      inOrder: newLast,
    }),
  };
}

/**
 * Serves both for drawing a change and for sending it. If the two differed, a changed purchase
 * would not be found among those on their way.
 */
const purchasePath = ({ thing_id, uuid }: Pick<ShoppingPurchase, 'thing_id' | 'uuid'>) =>
  pathOf(thing_id, serverPath`/purchases/${uuid}`);

/** Where those of all things are drawn until the server has them. */
const newPurchases = `${shopping}/purchases`;
/**
 * The shared path doesn't tell whose purchase it is, so thing_id travels with the values.
 */
type NewPurchase = PurchaseBody & Pick<ShoppingPurchase, 'thing_id'>;

const thingsQuery = () =>
  shoppingQuery(['things'], async ({ signal }) =>
    (await readData<ShoppingThing[]>(shopping, signal)).map(withAllLists),
  );

/** Always stale, since the assistant may have changed it. */
export const useShoppingThing = (thingId: string) =>
  useAsLeft({ ...thingQuery(thingId), staleTime: 0 }, thingAsLeft, shopping);

/**
 * An empty id passes false as enabled, so there is no request for a thing without an id.
 */
const thingQuery = (thingId: string) =>
  shoppingQuery(['thing', thingId], ({ signal }) => readThing(thingId, signal), thingId !== '');

/**
 * Also used by the senders below to get the newest state before they write, then without a signal.
 */
const readThing = async (thingId: string, signal?: AbortSignal) =>
  withAllLists(await readData(pathOf(thingId), signal));

/** With the purchases that are on their way. All sums are the server's. */
export const useShoppingMonth = (month: string) =>
  useAsLeft(
    shoppingQuery(['month', month], ({ signal }) =>
      readData<ShoppingMonth>(`${shopping}/month`, signal, { month }),
    ),
    monthAsLeft,
    shopping,
  );

const monthAsLeft = (read: ShoppingMonth, { changed, list }: OnTheirWay): ShoppingMonth => ({
  ...(changed(read, monthPath(read.month)) ?? read),
  purchases: list<ShoppingPurchase, NewPurchase>(read.purchases, {
    at: newPurchases,
    pathOf: purchasePath,
    // A purchase on its way belongs to the month of its own day, not to the present one: bought on
    // 17 May, it shows in May even if it is recorded in June.
    made: ({ id, values }) =>
      monthStart(values.on) === read.month ? listedPurchase(values, id) : undefined,
  }),
});

/**
 * Names one month for reading and for finding its changes. useSetMonthAmount has to give this same
 * path as read, or monthAsLeft would not see the new amount.
 */
const monthPath = (month: string) => `${shopping}/month?month=${month}`;

export const useCreateThing = (options: SaveOptions<NewThing, ShoppingThing>) =>
  useSaveThing(
    undefined,
    (data) => listedIn(thingsQuery(), create<ShoppingThing>({ url: shopping, data })),
    {
      // The defaults stand before the caller's options, so a caller can replace them. The other
      // hooks here keep this order too.
      ifFailed: ({ title }) => `Could not add “${title}” to Shopping.`,
      ...options,
    },
  );

/** Prices with their currency, and "2 or 3 pairs". */
const wholes = ['amount', 'paid', 'quantity', 'your_price'];

/**
 * The PUT takes a body of the thing's fields, while an edit names just some of them. So read gets
 * the newest thing and cuts it down to that body, for the edit to go into, and put sends the
 * result.
 */
const changeThing = recordSender(
  'shopping/change-thing',
  ({ id }: Edit<Partial<ThingBody>> & { id: string }) => ({
    read: async () => thingUpdateBody(await readThing(id)),
    put: (data) => ({ url: pathOf(id), method: 'PUT', data }),
  }),
  { aboutOf: ({ id }) => pathOf(id), wholes },
);

export const useEditThing = (
  thing: ShoppingThing,
  options: SaveOptions<Edit<Partial<ThingBody>>, ShoppingThing>,
) => useSaveThing(thing, (edit) => changeThing({ id: thing.uuid, ...edit }), options);

/** A request of its own sets these fields of a thing. */
const set = (
  thing: ShoppingThing,
  to: Partial<ShoppingThing>,
  { path, ...request }: { path: string; method: 'POST' | 'PUT'; data: object | null },
) => {
  // The request goes to a path below the thing, but the fields it sets are the thing's own. That
  // is why read is the thing's path, under which thingAsLeft finds the change.
  const read = pathOf(thing.uuid);
  return change<ShoppingThing>({
    ...request,
    url: read + path,
    read,
    ...editTo(thing, to),
    wholes,
  });
};

/** Moves a thing to another stage, or changes it from an exact product to any that fits. */
export const useMoveThing = (thing: ShoppingThing) =>
  useSaveThing(thing, (wish: Move) =>
    wish === 'others'
      ? set(thing, { kind: 'need' }, { path: '/convert', method: 'POST', data: null })
      : setting(
          set(thing, { stage: wish }, { path: '/stage', method: 'PUT', data: { stage: wish } }),
          standing,
        ),
  );

/**
 * 'others' is no stage: it turns the thing into a 'need' by way of /convert, and the stage is left
 * alone.
 */
type Move = ChosenStage | 'others';

/** Whoever moves a thing has answered its question, and the other way round. */
const standing = ['stage', 'waiting_question'];

/**
 * Draws the question as gone at once, along with the stage that the answer leads to.
 */
export const useAnswerQuestion = (thing: ShoppingThing) =>
  useSaveThing(thing, (answer: QuestionAnswer) => {
    const answering = { path: '/question', method: 'POST', data: { answer } } as const;
    // Only 'later' and 'drop' lead to another stage. For 'keep_looking' and 'not_yet' there is no
    // entry, so the edit repeats the present stage.
    const stage = movesTo[answer] ?? thing.stage;
    const call = set(thing, { stage, waiting_question: null }, answering);
    // 'not_yet' goes out as the plain change. The other three answers are marked as setting both
    // the stage and the question, as a move by useMoveThing is.
    return answer === 'not_yet' ? call : setting(call, standing);
  });

/** The question may be gone by itself before such an answer arrives: only the stage tells whether it has. */
const movesTo: Partial<Record<QuestionAnswer, ChosenStage>> = { later: 'later', drop: 'dropped' };

/**
 * A null price is drawn and sent as null, which leaves the thing without a price of the user's
 * own.
 */
export const useSetYourPrice = (
  thing: ShoppingThing,
  options: SaveOptions<PriceAmount | null, ShoppingThing>,
) =>
  useSaveThing(
    thing,
    (price) =>
      set(thing, { your_price: price }, { path: '/your-price', method: 'PUT', data: { price } }),
    options,
  );

export const useAddOption = (thing: ShoppingThing, options: SaveOptions<NewOption>) =>
  useSaveThing(thing, (data) => createIn(thing, 'options', data), {
    ifFailed: ({ name }) => `Could not add “${name}” to “${thing.title}”.`,
    ...options,
  });

/**
 * A verdict is either a pick, which concerns the whole thing and has a sender of its own, or a
 * judgement about this option, which is a single PUT.
 */
export const useJudgeOption = (thing: ShoppingThing, option: ShoppingOption) =>
  useSaveThing(thing, (verdict: Verdict) => {
    if (verdict === 'pick') {
      const chosen = { picked_option: option.uuid };
      // The edit also has the stage 'ready', since picking makes the thing ready to buy, but only
      // picked_option is drawn ahead. The stage on the screen changes with the server's answer.
      const edit = editTo(thing, { ...chosen, stage: 'ready' });
      return drawnAs(pick({ id: thing.uuid, ...edit }), pathOf(thing.uuid), chosen);
    }
    // The key that is present decides, not its value: { favourite: false } still goes to
    // /favourite, and { reason: null } to /rule-out.
    const step = 'favourite' in verdict ? 'favourite' : 'rule-out';
    const about = optionPath(thing, option);
    // An option is not read by a path of its own. This says where it stands: in the options of the
    // thing at read, under its id.
    const place = { about, read: pathOf(thing.uuid), id: option.uuid, part: 'options' };
    const request = { url: `${about}/${step}`, method: 'PUT', data: verdict } as const;
    const call = change<ShoppingThing>({
      ...request,
      ...place,
      ...editTo(option, judged(verdict)),
    });
    // The question stands in the option's card, which goes to another list with it.
    return 'reason' in verdict && !isOffline() ? drawnAs(call, about, {}) : call;
  });

const optionPath = (thing: ShoppingThing, { uuid }: ShoppingOption) =>
  pathOf(thing.uuid, serverPath`/options/${uuid}`);

type Judgement = { favourite: boolean } | { reason: string | null };
export type Verdict = 'pick' | Judgement;

/**
 * Taking back a favourite returns the option to 'found'. A null reason still rules it out, just
 * without saying why.
 */
const judged = (verdict: Judgement): Partial<ShoppingOption> =>
  'favourite' in verdict
    ? { state: verdict.favourite ? 'favourite' : 'found' }
    : { state: 'ruled_out', ruled_out_reason: verdict.reason };

/**
 * The stage goes along with the pick so that put can tell whether it is still to be 'ready' after
 * the merge with the newest thing.
 */
type Picked = Edit<Partial<Pick<ShoppingThing, 'picked_option' | 'stage'>>>;

/**
 * Picks an option in one or two requests, depending on the stage that is left after merging the
 * edit into the newest thing.
 */
const pick = changeSender(
  'shopping/pick-option',
  ({ id, ...edit }: Picked & { id: string }, memory) =>
    mergeIntoNewest(
      {
        read: () => readThing(id),
        put: async ({ picked_option, stage }) => {
          const url = pathOf(id, serverPath`/options/${picked_option ?? ''}/pick`);
          // The pick has to come first. It sets the stage to ready by itself, so a stage that was
          // put before it would be lost.
          const thing = await attempt<ShoppingThing>(memory, { url, method: 'POST' });
          // The server makes it ready to buy, but the user may have chosen another stage since.
          if (stage === 'ready') return thing;
          // If the merge left 'later', for example, the pick is followed by a PUT of 'later', and
          // the thing from this second answer is returned since it has both changes.
          const data = { stage };
          return attempt<ShoppingThing>(memory, { url: pathOf(id, '/stage'), method: 'PUT', data });
        },
        setsFields: true,
      },
      edit,
      memory,
    ),
  { aboutOf: ({ id }) => pathOf(id) },
);

type PurchaseEdit = Edit<Partial<PurchaseBody>>;

const changePurchase = recordSender(
  'shopping/change-purchase',
  ({ thing, id }: PurchaseEdit & { thing: string; id: string }) => ({
    // The purchase is found by its id in the thing's purchases, and purchaseUpdateBody cuts it
    // down to what the PUT takes.
    read: () => fieldsAt({ read: pathOf(thing), id, part: 'purchases' }, purchaseUpdateBody),
    put: (data) => ({ url: purchasePath({ thing_id: thing, uuid: id }), method: 'PUT', data }),
    texts: ['note'],
  }),
  { aboutOf: ({ thing, id }) => purchasePath({ thing_id: thing, uuid: id }), wholes },
);

/** Records a new purchase if none is given. */
export const useSavePurchase = (
  thing: ShoppingThing,
  purchase: ShoppingPurchase | undefined,
  options: SaveOptions<PurchaseEdit> = {},
) =>
  useSaveThing(
    thing,
    (edit) =>
      purchase
        ? changePurchase({ thing: thing.uuid, id: purchase.uuid, ...edit })
        : addPurchase(thing, edit.to),
    {
      changes: walletKey,
      ifFailed: `Could not save what you bought for “${thing.title}”.`,
      // Gives the note that is being saved, or undefined for an edit without one, such as a new
      // day to send back.
      textOf: ({ to }) => to.note,
      ...options,
    },
  );

/** With it, the search for the thing is over. */
const addPurchase = (thing: ShoppingThing, data: object) => {
  // The fields that a purchase settles, as paths below the thing: /stage, /waiting_question and
  // /picked_option.
  const ends = [...standing, 'picked_option'].map((part) => pathOf(thing.uuid, `/${part}`));
  const buying = addingAndSetting(createIn(thing, 'purchases', data), ends);
  // Drawn at the shared path instead of in one thing's list, so that both the thing and its month
  // can show it. They tell it apart by the thing_id and the day in these values.
  return drawnAs(buying, newPurchases, { ...data, thing_id: thing.uuid });
};

/**
 * Adds an entry to one of the thing's lists. The answer is typed as the whole thing, and listed
 * names the list in which the new entry will turn up.
 */
const createIn = ({ uuid }: ShoppingThing, part: 'options' | 'purchases', data: object) =>
  listedIn(
    thingQuery(uuid),
    create<ShoppingThing>({
      url: pathOf(uuid, `/${part}`),
      data,
      listed: { url: pathOf(uuid), part },
    }),
  );

/** Creates a new thing with the same name. */
export const useBuyAgain = ({ uuid, title }: ShoppingThing, purchaseId: string) =>
  useSaveThing(
    undefined,
    () => {
      const url = pathOf(uuid, serverPath`/purchases/${purchaseId}/again`);
      // The request has no body to draw a new thing from, so its title is given separately,
      // together with the list it will appear in.
      const [listed, shown] = [{ url: shopping }, { title }];
      return listedIn(thingsQuery(), create<ShoppingThing>({ url, data: null, listed, shown }));
    },
    {
      // The new thing has what the old one's last change says.
      scope: pathOf(uuid),
      changes: walletKey,
      source: `buy again ${purchaseId}`,
      ifFailed: `Could not put “${title}” on the list again.`,
    },
  );

export const useSetMonthAmount = (
  { month, amount }: ShoppingMonth,
  options: SaveOptions<PriceAmount>,
) =>
  useShoppingWalletMutation((to) => {
    // The POST goes to the bare path with the month in its body, whereas read has the month in its
    // query, as for reading it.
    const url = `${shopping}/month`;
    const read = monthPath(month);
    const data = { month, amount: to };
    // The amount that was on the screen is the from side. The price counts as a whole, so an
    // amount never gets merged with another currency.
    const edit = { from: { amount }, to: { amount: to }, wholes };
    return change({ url, method: 'POST', data, read, ...edit });
  }, options);

/** A save whose answer is the changed thing. Without a thing, it makes one. */
function useSaveThing<Sent>(
  thing: ShoppingThing | undefined,
  callOf: (sent: Sent) => Call<ShoppingThing>,
  options: SaveOptions<Sent, ShoppingThing> = {},
) {
  const user = useCurrentUser()?.id;
  // Changes to one thing share its path as their scope, while a new thing has none. By default the
  // saves affect Shopping's keys only, and those that touch Wallet pass walletKey in their
  // options, which come last.
  return useShoppingWalletMutation(callOf, {
    scope: thing && pathOf(thing.uuid),
    changes: shoppingKey(user),
    store: (answer, _sent, cache) => {
      // It may also be what was added to it or changed there, or nothing.
      if (!answer?.options) return;
      const newest = withAllLists(answer);
      cache.setQueryData(thingQuery(newest.uuid).queryKey, newest);
      // With A and B in the list, an answer for B replaces it in place, and one for a new C gives
      // C, A, B. The check with includes works because newest is the very object that map put in.
      // A list that wasn't read yet stays undefined, or it would look like a full list of one
      // thing.
      cache.setQueryData<ShoppingThing[]>(thingsQuery().queryKey, (all) => {
        const left = all?.map((one) => (one.uuid === newest.uuid ? newest : one));
        return left?.includes(newest) ? left : left && [newest, ...left];
      });
    },
    ifFailed: `Could not save a change to “${thing?.title}”.`,
    ...options,
  });
}

/** A save that may also affect Wallet. */
export const useShoppingWalletMutation = appSave({
  changes: walletKey,
  reasonOf: () => undefined,
});
