import {
  type CancelledError,
  hashKey,
  type Query,
  type QueryClient,
  type UseQueryOptions,
  type UseQueryResult,
  useMutationState,
  useQuery,
} from '@tanstack/react-query';
import { useCallback, useEffect, useMemo } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { isSame } from './isSame.ts';
import { merged, pick } from './merging.ts';
import { idOf, isRecord, newRecord, withRecords } from './recognition.ts';
import { factsOf, type Save } from './saves.ts';
import { type Call, partOf } from './senders.ts';
import { hasWaited } from './waiting.ts';

/** What is sent tells how a record will look; null if it is gone afterwards. */
interface Change {
  from?: object | null;
  to?: object | null;
}

interface Creation {
  data?: object | null;
  besides?: object;
  shown?: object;
}

/** A new record: the values that were sent, and an id of its own, for which `isUnsaved` holds. */
export interface Addition<Values> {
  id: string;
  /** The same where the server numbers its records. */
  numericId: number;
  values: Values;
  pressedAt: number;
  /** It had to wait for the network: a form that stays beside the list until then has closed. */
  hasWaited: boolean;
  /** Of several that are sent one after the other: what the server has answered to this part. */
  answerTo: (part: unknown) => unknown;
}

interface DrawnList<One, Values> {
  /** The path of the list, which new records are saved to. */
  at: string;
  /** The path of one record, if that isn't in the list's. */
  pathOf?: (one: One) => string;
  /** How a new one looks, or several that are sent together; undefined if it isn't in this part of the list. */
  made?: (addition: Addition<Values>) => One | readonly One[] | undefined;
  /** Where the server will most simply have them. By default, the newest comes first. */
  inOrder?: typeof newLast;
}

/** New ones come after all others. */
export const newLast = 'new last';

export type OnTheirWay = ReturnType<typeof drawingOf>;

/**
 * Draws what is on its way to the server into what was read, so that each press is seen at once, also without
 * a network. What fails is no longer drawn. `within` is the path of the list or record that was read: the
 * functions stay the same while nothing is pressed or answered there.
 */
export function useOnTheirWay(within = '') {
  const saves = useMutationState({
    filters: {
      status: 'pending',
      predicate: (save) => pathOf(factsOf(save as Save)?.call)?.startsWith(within) === true,
    },
    select: (save) => ({ save: save as Save, hasWaited: hasWaited(save as Save) }),
  });
  return useMemo(() => drawingOf(saves), [saves]);
}

type Draw<Read> = (read: Read, onTheirWay: OnTheirWay) => Read;

/** For what needs no drawing of its own: each record that was changed or removed, wherever it stands. */
export const recordsAsLeft = <Read>(read: Read, { everywhere }: OnTheirWay): Read =>
  everywhere(read);

/** How each list draws what is new in it, by the hash of its query. */
const draws = new Map<string, (read: never, onTheirWay: OnTheirWay) => unknown>();

/**
 * What a query reads, as the user has left it. `draw` stays the same from one render to the next: it also draws what
 * was saved while the list was not on view.
 */
export function useAsLeft<Read>(
  query: UseQueryOptions<Read>,
  draw: Draw<Read> = recordsAsLeft,
  within?: string,
): UseQueryResult<Read> {
  const onTheirWay = useOnTheirWay(within);
  const select = useCallback(
    (read: Read) => (onTheirWay.isNothing ? read : draw(read, onTheirWay)),
    [draw, onTheirWay],
  );
  const hash = hashKey(query.queryKey);
  useEffect(() => void draws.set(hash, draw), [hash, draw]);
  return useQuery({ ...query, select });
}

/**
 * What was saved is so in all that was read before, also in lists that are read again only when they open. What was
 * read since the server's answer is right: it may still have what was deleted, as archived or revoked.
 */
export function drawIntoReads(cache: QueryClient, save: Save, isMeant = (_read: Query) => true) {
  const onTheirWay = drawingOf([{ save, hasWaited: true }], true);
  const reads = factsOf(save).changes.flatMap((queryKey) =>
    cache.getQueryCache().findAll({ queryKey }),
  );
  for (const read of reads.filter(isMeant)) {
    const { data } = read.state;
    if (data === undefined) continue;
    const draw = draws.get(read.queryHash) ?? recordsAsLeft;
    const left = draw(data as never, onTheirWay);
    if (left === data) continue;
    // Unlike `setQueryData`, this leaves the query stale.
    read.setState({ data: left });
    // Whoever leaves its page while it is read again takes it back to what it was before.
    read.promise?.catch(({ revert }: CancelledError) => {
      if (revert) drawIntoReads(cache, save, (one) => one === read && isMeant(one));
    });
  }
}

/** What has parts where it is shown, but is sent without, such as an amount with its currency: only a read tells it. */
const shownOtherwise = (shown: object, sent: object) =>
  Object.fromEntries(
    Object.entries(shown).filter(([field, value]) => {
      const plain = sent[field as never];
      return isRecord(value) && plain != null && !isRecord(plain);
    }),
  );

const idAt = (path: string) => decodeURIComponent(path.slice(path.lastIndexOf('/') + 1));

/** What a call makes or changes. */
const pathOf = (call: Call | undefined) => call?.drawn?.path ?? call?.about;

/** New records that are `saved` have their ids. */
export function drawingOf(saves: readonly { save: Save; hasWaited: boolean }[], saved = false) {
  const calls = saves.flatMap(({ save, hasWaited }) => {
    const { id: saveId, call, memory } = factsOf(save);
    if (!call) return [];
    const number = save.mutationId;
    return { number, saveId, call, memory, hasWaited };
  });
  const additions = calls.filter(({ call }) => call.listedIn);
  const changes = calls
    .filter(({ call }) => !call.listedIn)
    .flatMap(({ call, hasWaited }) => {
      const { from, to }: Change = Object(call.sent);
      const drawn: Change & { path: string } = call.drawn ?? { path: call.about, from, to };
      if (call.deletes === undefined) return drawn.to === undefined ? [] : drawn;
      // The question before it may stand in the record's row, until it is answered or waits for the network.
      return hasWaited ? { ...drawn, to: null } : [];
    });
  const changedPaths = new Set(changes.map(({ path }) => path));

  /** A record as the user has left it; undefined if they have removed it. */
  function changed<One extends object | null>(record: One, path: string): One | undefined {
    if (!changedPaths.has(path)) return record;
    let drawn = record;
    for (const { from, to } of changes.filter((change) => change.path === path)) {
      if (to === null) return undefined;
      // `from` may be the whole record.
      drawn = (
        from
          ? merged<object>(pick(from, Object.keys(to ?? {})), to ?? {}, drawn ?? {})
          : { ...drawn, ...to }
      ) as One;
    }
    return isSame(drawn, record) ? record : drawn;
  }

  /** What is new in the list at a path, unless `listed` has it already. */
  function added<Values>(path: string, listed: readonly object[]): Addition<Values>[] {
    return additions.flatMap(({ number, saveId, call, memory, hasWaited }) => {
      const isSentAgain = calls.some((one) => one.memory.follows === saveId);
      if (isSentAgain || path !== pathOf(call)) return [];
      const { data, besides, shown }: Creation = Object(call.sent);
      const { newIds = [], lastSent = memory.unanswered } = memory;
      const known = new Set(memory.knownIds);
      const latest = listed.filter((one) => !known.has(idOf(one) ?? ''));
      const asListed = shown ?? data ?? call.drawn?.to ?? {};
      // The answer may be late or lost, or not tell the id.
      const isThere =
        newIds.length > 0
          ? listed.some((one) => newIds.includes(idOf(one) ?? ''))
          : lastSent && newRecord(latest, asListed, []);
      if (isThere) return [];
      const values = { ...data, ...besides, ...shown, ...call.drawn?.to } as Values;
      const pressedAt = memory.pressedAt ?? Date.now();
      const answerTo = (part: unknown) => partOf(memory, part)?.answer;
      const [id = `new-${number}`] = (saved && memory.newIds) || [];
      const numericId = isUnsaved(id) ? -number : Number(id);
      return { id, numericId, values, pressedAt, hasWaited, answerTo };
    });
  }

  /** A whole list as the user has left it; the same one while nothing in it is on its way. */
  function list<One extends object, Values = One>(
    all: One[],
    { at, pathOf = (one) => `${at}/${idOf(one)}`, made, inOrder }: DrawnList<One, Values>,
  ): One[] {
    const news = added<Values>(at, all).flatMap((one) => made?.(one) ?? []);
    const isChanged = changedPaths.size > 0;
    const others = isChanged ? all.flatMap((one) => changed(one, pathOf(one)) ?? []) : all;
    const isAsRead =
      news.length === 0 &&
      others.length === all.length &&
      others.every((one, place) => one === all[place]);
    if (isAsRead) return all;
    return inOrder === newLast ? [...others, ...news] : [...news.reverse(), ...others];
  }

  /** Data with the records in it, wherever they stand, as the user has left them; the same if nothing changes. */
  function everywhere<Data>(data: Data): Data {
    const paths = new Map([...changedPaths].map((path) => [idAt(path), path]));
    // By a number, no record is found: thousands of issues needn't be looked through.
    if ([...paths.keys()].every((id) => /^\d+$/.test(id))) return data;
    const draw = (one: object, id: string) => {
      const left = changed(one, paths.get(id) ?? '');
      return left && left !== one ? { ...left, ...shownOtherwise(one, left) } : left;
    };
    return withRecords(data, paths, draw) as Data;
  }

  /** What was sent about a path, in order: for what is shown otherwise than it is sent. */
  const sent = <Sent>(path: string) =>
    calls.filter(({ call }) => call.about === path).map(({ call }) => call.sent as Sent);

  /** For a list in which no question comes before: there, what is being deleted is gone at the press. */
  const isRemoved = (path: string) => calls.some(({ call }) => call.deletes && call.about === path);

  return {
    isNothing: calls.length === 0,
    changed,
    added,
    list,
    everywhere,
    sent,
    calls,
    isRemoved,
  };
}
