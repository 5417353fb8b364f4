import { useQuery } from '@tanstack/react-query';
import { apiRequest } from '#/api/apiRequest.ts';
import {
  readData,
  requestData,
  requestDeletion,
  useWrite,
  type WriteOptions,
} from '#/api/appData.ts';
import { madeIn, saysAll } from '#/api/lostAnswers.ts';
import { type Edit, onNewest, readOneOf } from '#/api/newest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { userQuery } from '#/api/userQuery.ts';
import { walletKey } from '#/apps/wallet/shared/client.ts';
import type { PreferenceBody, ShoppingPreference } from './preferences/records.ts';
import {
  type ChosenStage,
  type NewOption,
  type NewThing,
  type PriceAmount,
  type PurchaseBody,
  purchaseUpdateBody,
  type QuestionAnswer,
  type ShoppingMonth,
  type ShoppingPurchase,
  type ShoppingThing,
  type ThingBody,
  thingUpdateBody,
  withAllLists,
} from './records.ts';

const shopping = '/api/v1/wallet/shopping';
const pathOf = (thingId: string, below = '') => shopping + serverPath`/${thingId}` + below;

/** Below Wallet's key, so that a single prefix refetches both apps after a purchase. */
const shoppingKey = (user?: string, ...of: string[]) => [...walletKey, user, 'shopping', ...of];

const shoppingQuery = <Data>(
  of: string[],
  read: (context: { signal: AbortSignal }) => Promise<Data>,
  enabled?: boolean,
) => userQuery((user) => shoppingKey(user, ...of), read, enabled);

export const useShoppingThings = () => useQuery(thingsQuery());

const thingsQuery = () =>
  shoppingQuery(['things'], async ({ signal }) =>
    (await readData<ShoppingThing[]>(shopping, signal)).map(withAllLists),
  );

/** Always stale, since the assistant may have changed it. */
export const useShoppingThing = (thingId: string) =>
  useQuery({ ...thingQuery(thingId), staleTime: 0 });

const thingQuery = (thingId: string) =>
  shoppingQuery(['thing', thingId], ({ signal }) => readThing(thingId, signal), thingId !== '');

const readThing = async (thingId: string, signal?: AbortSignal) =>
  withAllLists(await readData(pathOf(thingId), signal));

export const useShoppingMonth = (month: string) =>
  useQuery(
    shoppingQuery(['month', month], ({ signal }) =>
      readData<ShoppingMonth>(`${shopping}/month`, signal, { month }),
    ),
  );

export const useShoppingPreferences = () => useQuery(preferencesQuery());

const preferencesQuery = () =>
  shoppingQuery(['preferences'], ({ signal }) =>
    readData<ShoppingPreference[]>(`${shopping}/preferences`, signal),
  );

const post = (url: string, data?: object) =>
  requestData<ShoppingThing>({ url, method: 'POST', data });
const put = (url: string, data: object) => requestData<ShoppingThing>({ url, method: 'PUT', data });

export const useCreateThing = (onSaved: () => void) =>
  useSaveThing(undefined, (thing: NewThing) => post(shopping, thing), {
    onSaved,
    madeIn: madeIn(thingsQuery(), (things, { title }) =>
      things.filter((one) => saysAll(one, { title })),
    ),
  });

export const useEditThing = (id: string, onSaved: () => void) =>
  useSaveThing(
    id,
    onNewest<ThingBody, ShoppingThing>({
      read: async () => thingUpdateBody(await readThing(id)),
      put: (data) => put(pathOf(id), data),
    }),
    { onSaved },
  );

/** Moves a thing to another stage, or changes it from an exact product to any that fits. */
export const useMoveThing = (id: string) =>
  useSaveThing(id, (to: ChosenStage | 'others') =>
    to === 'others' ? post(pathOf(id, '/convert')) : put(pathOf(id, '/stage'), { stage: to }),
  );

export const useAnswerQuestion = (id: string) =>
  useSaveThing(id, (answer: QuestionAnswer) => post(pathOf(id, '/question'), { answer }));

export const useSetYourPrice = (id: string) =>
  useSaveThing(id, (price: PriceAmount | null) => put(pathOf(id, '/your-price'), { price }));

export const useAddOption = (id: string) =>
  useSaveThing(id, (option: NewOption) => post(pathOf(id, '/options'), option), {
    // The response is the whole thing, so an earlier attempt succeeded if the thing has such an option.
    madeIn: madeIn(thingQuery(id), (thing, { name, link }) =>
      thing.options.some((one) => one.name === name && one.link === link) ? [thing] : [],
    ),
  });

export type Verdict = 'pick' | { favourite: boolean } | { reason: string | null };

export const useJudgeOption = (id: string, optionId: string) =>
  useSaveThing(id, (verdict: Verdict) => {
    const option = pathOf(id, serverPath`/options/${optionId}`);
    if (verdict === 'pick') return post(`${option}/pick`);
    return put(`${option}/${'favourite' in verdict ? 'favourite' : 'rule-out'}`, verdict);
  });

/** Records a new purchase if none is given. */
export function useSavePurchase(id: string, purchase?: ShoppingPurchase, onSaved?: () => void) {
  const url = pathOf(id, '/purchases');
  const change = onNewest<PurchaseBody, unknown>({
    read: async () => {
      const { purchases } = await readThing(id);
      const newest = purchases.find(({ uuid }) => uuid === purchase?.uuid);
      if (!newest) throw new Error('This purchase is no longer there.');
      return purchaseUpdateBody(newest);
    },
    put: (data) =>
      apiRequest({ url: url + serverPath`/${purchase?.uuid ?? ''}`, method: 'PUT', data }),
    texts: ['note'],
  });
  const made = madeIn(thingQuery(id), ({ purchases }, { to }: Edit<Partial<PurchaseBody>>) =>
    purchases.filter((one) => saysAll(one, { what: to.what, on: to.on })),
  );
  return useShoppingWalletMutation<Edit<Partial<PurchaseBody>>, unknown>(
    id,
    purchase ? change : ({ to: data }) => apiRequest({ url, method: 'POST', data }),
    { onSaved, madeIn: purchase ? undefined : made },
  );
}

/** Creates a new thing with the same name. */
export const useBuyAgain = (id: string) =>
  useShoppingWalletMutation(
    id,
    (purchaseId: string) => post(pathOf(id, serverPath`/purchases/${purchaseId}/again`)),
    {
      madeIn: madeIn(thingsQuery(), (things) => {
        const title = things.find(({ uuid }) => uuid === id)?.title;
        return things.filter((thing) => thing.title === title);
      }),
    },
  );

export const useSetMonthAmount = (month: string) =>
  useShoppingWalletMutation(month, (amount: PriceAmount) =>
    apiRequest({ url: `${shopping}/month`, method: 'POST', data: { month, amount } }),
  );

/** Adds a preference, or changes the one with the given id. */
export function useSavePreference(id: string | undefined, onSaved: () => void) {
  const all = `${shopping}/preferences`;
  const change = onNewest<PreferenceBody, unknown>({
    read: async () => {
      const { uuid, created_at, ...body } = await readOneOf<ShoppingPreference>(all, id);
      return { ...body, words: body.words || null };
    },
    put: (data) => apiRequest({ url: all + serverPath`/${id ?? ''}`, method: 'PUT', data }),
    texts: ['words'],
  });
  const made = madeIn(preferencesQuery(), (preferences, { to }: Edit<PreferenceBody>) =>
    preferences.filter((one) => saysAll(one, { label: to.label, value: to.value })),
  );
  return useShoppingWalletMutation<Edit<PreferenceBody>, unknown>(
    id,
    id ? change : ({ to: data }) => apiRequest({ url: all, method: 'POST', data }),
    { onSaved, madeIn: id ? undefined : made },
  );
}

export const useRemovePreference = (id: string) =>
  useShoppingWalletMutation(id, () =>
    requestDeletion(`${shopping}/preferences${serverPath`/${id}`}`),
  );

/** A write whose response is the changed thing. */
function useSaveThing<Sent>(
  record: string | undefined,
  request: (sent: Sent) => Promise<ShoppingThing>,
  options?: Partial<WriteOptions<Sent, ShoppingThing>>,
) {
  const months = shoppingKey(useCurrentUser()?.id, 'month');
  return useShoppingWrite(record, request, {
    ...options,
    changes: [thingsQuery().queryKey, months],
    store: (thing, _sent, cache) => {
      const { queryKey } = thingQuery(thing.uuid);
      // A query that was sent earlier would bring the old thing back.
      void cache.cancelQueries({ queryKey });
      cache.setQueryData(queryKey, withAllLists(thing));
    },
  });
}

/** A write that may also affect Wallet. */
function useShoppingWalletMutation<Sent, Answered>(
  record: string | undefined,
  request: (sent: Sent) => Promise<Answered>,
  options?: Partial<WriteOptions<Sent, Answered>>,
) {
  return useShoppingWrite(record, request, { changes: walletKey, ...options });
}

function useShoppingWrite<Sent, Answered>(
  record: string | undefined,
  request: (sent: Sent) => Promise<Answered>,
  options: WriteOptions<Sent, Answered>,
) {
  const write = useWrite(request, {
    ...options,
    scope: record && `shopping/${record}`,
    rereadsAfterFailure: true,
    reasonOf: () => undefined,
    failedAfterLeaving: () => ({ message: 'Could not save a change in Shopping.' }),
  });
  const { mutate, isPending, variables } = write;
  const send = (sent: Sent, onSaved?: (answer: Answered) => void) => {
    if (!isPending) mutate(sent, { onSuccess: (answer) => onSaved?.(answer) });
  };
  return {
    ...write,
    send,
    /** For a field in which every change counts, even while the previous one is pending. */
    sendInTurn: (sent: Sent) => mutate(sent),
    underWay: isPending ? variables : undefined,
  };
}
