import { useQuery, useQueryClient } from '@tanstack/react-query';
import { apiRequest } from '#/api/apiRequest.ts';
import { readData, requestData, useWrite, type WriteOptions } from '#/api/appData.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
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

/** Below Wallet's key, so that one prefix renews both apps after a purchase. */
function useKeys() {
  const user = useCurrentUser();
  const key = (...parts: string[]) => [...walletKey, user?.id, 'shopping', ...parts];
  return { key, enabled: user !== null };
}

export function useShoppingThings() {
  const { key, enabled } = useKeys();
  return useQuery({
    queryKey: key('things'),
    queryFn: async ({ signal }) =>
      (await readData<ShoppingThing[]>(shopping, signal)).map(withAllLists),
    enabled,
  });
}

/** Never fresh: the assistant may have worked on it since. */
export function useShoppingThing(thingId: string) {
  const { key, enabled } = useKeys();
  return useQuery({
    queryKey: key('thing', thingId),
    queryFn: ({ signal }) => readThing(thingId, signal),
    staleTime: 0,
    enabled: enabled && thingId !== '',
  });
}

const readThing = async (thingId: string, signal?: AbortSignal) =>
  withAllLists(await readData(pathOf(thingId), signal));

export function useShoppingMonth(month: string) {
  const { key, enabled } = useKeys();
  return useQuery({
    queryKey: key('month', month),
    queryFn: ({ signal }) => readData<ShoppingMonth>(`${shopping}/month`, signal, { month }),
    enabled,
  });
}

export function useShoppingPreferences() {
  const { key, enabled } = useKeys();
  return useQuery({
    queryKey: key('preferences'),
    queryFn: ({ signal }) => readData<ShoppingPreference[]>(`${shopping}/preferences`, signal),
    enabled,
  });
}

const post = (url: string, data?: object) =>
  requestData<ShoppingThing>({ url, method: 'POST', data });
const put = (url: string, data: object) => requestData<ShoppingThing>({ url, method: 'PUT', data });

export const useCreateThing = () =>
  useSaveThing(undefined, (thing: NewThing) => post(shopping, thing));

/** The server takes the whole thing, so the changes are laid over what it holds just now. */
export const useEditThing = (id: string) =>
  useSaveThing(id, async (changes: Partial<ThingBody>) =>
    put(pathOf(id), { ...thingUpdateBody(await readThing(id)), ...changes }),
  );

/** Another stage, or from exactly this product to any that fits. */
export const useMoveThing = (id: string) =>
  useSaveThing(id, (to: ChosenStage | 'others') =>
    to === 'others' ? post(pathOf(id, '/convert')) : put(pathOf(id, '/stage'), { stage: to }),
  );

export const useAnswerQuestion = (id: string) =>
  useSaveThing(id, (answer: QuestionAnswer) => post(pathOf(id, '/question'), { answer }));

export const useSetYourPrice = (id: string) =>
  useSaveThing(id, (price: PriceAmount | null) => put(pathOf(id, '/your-price'), { price }));

export const useAddOption = (id: string) =>
  useSaveThing(id, (option: NewOption) => post(pathOf(id, '/options'), option));

export type Verdict = 'pick' | { favourite: boolean } | { reason: string | null };

export const useJudgeOption = (id: string, optionId: string) =>
  useSaveThing(id, (verdict: Verdict) => {
    const option = pathOf(id, serverPath`/options/${optionId}`);
    if (verdict === 'pick') return post(`${option}/pick`);
    return put(`${option}/${'favourite' in verdict ? 'favourite' : 'rule-out'}`, verdict);
  });

/** Without a purchase it records one, and needs all of it. With one it changes what it is given. */
export function useSavePurchase(id: string, purchase?: ShoppingPurchase) {
  const cache = useQueryClient();
  const { key } = useKeys();
  return useShoppingWalletMutation(id, async (changes: Partial<PurchaseBody>) => {
    const url = pathOf(id, '/purchases');
    if (!purchase) return apiRequest({ url, method: 'POST', data: changes });
    // The write before may have changed this purchase. If nothing has read it since, as when the
    // page was left, it is read now.
    const thing = await cache.fetchQuery({
      queryKey: key('thing', id),
      queryFn: ({ signal }) => readThing(id, signal),
      staleTime: Number.POSITIVE_INFINITY,
    });
    const latest = thing.purchases.find(({ uuid }) => uuid === purchase.uuid) ?? purchase;
    const data = { ...purchaseUpdateBody(latest), ...changes };
    return apiRequest({ url: url + serverPath`/${purchase.uuid}`, method: 'PUT', data });
  });
}

export const useBuyAgain = (id: string) =>
  useShoppingWalletMutation(id, (purchaseId: string) =>
    post(pathOf(id, serverPath`/purchases/${purchaseId}/again`)),
  );

export const useSetMonthAmount = (month: string) =>
  useShoppingWalletMutation(month, (amount: PriceAmount) =>
    apiRequest({ url: `${shopping}/month`, method: 'POST', data: { month, amount } }),
  );

/** Adds one, or with an id changes it; null removes it. */
export const useSavePreference = (id: string | undefined) =>
  useShoppingWalletMutation(id, (data: PreferenceBody | null) => {
    const all = `${shopping}/preferences`;
    if (id === undefined) return apiRequest({ url: all, method: 'POST', data });
    const url = all + serverPath`/${id}`;
    return apiRequest(data ? { url, method: 'PUT', data } : { url, method: 'DELETE' });
  });

/** A write that answers the changed thing. */
function useSaveThing<Sent>(
  record: string | undefined,
  request: (sent: Sent) => Promise<ShoppingThing>,
) {
  const { key } = useKeys();
  return useShoppingWrite(record, request, {
    changes: [key('things'), key('month')],
    store: (thing, _sent, cache) => {
      const queryKey = key('thing', thing.uuid);
      // A read that set out earlier would bring the old thing back.
      void cache.cancelQueries({ queryKey });
      cache.setQueryData(queryKey, withAllLists(thing));
    },
  });
}

/** A write after which Wallet may differ too. */
function useShoppingWalletMutation<Sent, Answered>(
  record: string | undefined,
  request: (sent: Sent) => Promise<Answered>,
) {
  return useShoppingWrite(record, request, { changes: walletKey });
}

function useShoppingWrite<Sent, Answered>(
  record: string | undefined,
  request: (sent: Sent) => Promise<Answered>,
  options: WriteOptions<Sent, Answered>,
) {
  const { mutate, isPending, variables, isError, reset } = useWrite(request, {
    ...options,
    scope: record && `shopping/${record}`,
    failedAfterLeaving: () => ({ message: 'Could not save a change in Shopping.' }),
  });
  const send = (sent: Sent, onSaved?: (answer: Answered) => void) => {
    if (!isPending) mutate(sent, { onSuccess: (answer) => onSaved?.(answer) });
  };
  return {
    send,
    /** For a field whose every change counts, also while the last is on its way. */
    sendInTurn: (sent: Sent) => mutate(sent),
    isPending,
    underWay: isPending ? variables : undefined,
    failure: isError ? 'Could not save.' : undefined,
    reset,
  };
}
