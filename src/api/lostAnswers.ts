import {
  type FetchQueryOptions,
  hashKey,
  type QueryClient,
  type QueryKey,
} from '@tanstack/react-query';
import { ApiError } from './ApiError.ts';
import { forgetOnUserChange } from './tokens.ts';

/** Where a record that must not stand there twice is found again, should the answer to it be lost. */
export interface MadeIn<Sent, Made> {
  name: string;
  /** What is sent without the time of its press, where that goes along. */
  meant?: ((sent: Sent) => unknown) | undefined;
  /** Those already known that could be what is sent; read first where nothing is known. */
  known: (cache: QueryClient, sent: Sent) => Promise<readonly Made[]>;
  /** The same as the server has them now. */
  read: (cache: QueryClient, sent: Sent) => Promise<readonly Made[]>;
}

/**
 * `query` is the read that holds the new record, and `ones` picks from it what could be the one sent,
 * each with its `uuid` or `id`.
 */
export function madeIn<Sent, Made, Listed, Key extends QueryKey>(
  query: Pick<FetchQueryOptions<Listed, Error, Listed, Key>, 'queryKey' | 'queryFn'>,
  ones: (listed: Listed, sent: Sent) => readonly Made[],
  meant?: (sent: Sent) => unknown,
): MadeIn<Sent, Made> {
  // Apart from the screens' own read, which another write may cancel in order to begin it again.
  const queryKey = ['lost answers', ...query.queryKey] as unknown as Key;
  const read = (cache: QueryClient) =>
    cache.fetchQuery({ ...query, queryKey, staleTime: 0, gcTime: 0, retry: false });
  return {
    name: hashKey(query.queryKey),
    meant,
    known: async (cache, sent) => {
      // Marked as old, it may lack what an earlier write made, which would pass for the new one.
      const { data, isInvalidated } = cache.getQueryState<Listed>(query.queryKey) ?? {};
      return ones(data === undefined || isInvalidated ? await read(cache) : data, sent);
    },
    read: async (cache, sent) => ones(await read(cache), sent),
  };
}

interface Unanswered {
  sent: unknown;
  /** What sent it. */
  form: object | undefined;
  /** The like of it that was there before. */
  before: ReadonlySet<string>;
}

const unanswered = new Map<string, Unanswered>();
forgetOnUserChange(() => unanswered.clear());

/**
 * Sends what makes a record. A connection that broke says nothing of whether the server has it: so it
 * is looked for, then and before the same is sent again.
 */
export async function sendOnce<Sent, Made>(
  cache: QueryClient,
  request: (sent: Sent) => Promise<Made>,
  { name, meant, known, read }: MadeIn<Sent, Made>,
  sent: Sent,
  form?: object,
): Promise<Made> {
  const sending = hashKey([name, meant ? meant(sent) : sent]);
  const findNew = async (before: ReadonlySet<string>) =>
    (await read(cache, sent)).find((one) => !before.has(idOf(one)));

  const lost = unanswered.get(sending);
  // A form that is sent again below its failure means the same. Any other press, made while the lost
  // record is on view already, means another one. One that sends no values is known by its form alone.
  const isSame =
    (sent !== undefined && lost?.sent === sent) || (!meant && form && lost?.form === form);
  const before = lost && isSame ? lost.before : new Set((await known(cache, sent)).map(idOf));
  const found = lost && (await findNew(before));
  unanswered.delete(sending);
  if (found) return found;

  try {
    return await request(sent);
  } catch (failure) {
    const wasRefused = failure instanceof ApiError && failure.status < 500;
    const made = wasRefused ? undefined : await findNew(before).catch(() => undefined);
    if (made) return made;
    if (!wasRefused) unanswered.set(sending, { sent, form, before });
    throw failure;
  }
}

function idOf(record: unknown): string {
  const { uuid, id } = record as { uuid?: unknown; id?: unknown };
  return String(uuid ?? id);
}

/** Whether a record says all that was sent to make one. The server stores names without spaces around. */
export const saysAll = (record: object, sent: object) =>
  trimmedTexts({ ...record, ...sent }) === trimmedTexts(record);

const trimmedTexts = (record: object) =>
  hashKey([
    JSON.parse(JSON.stringify(record), (_field, value) =>
      typeof value === 'string' ? value.trim() : value,
    ),
  ]);
