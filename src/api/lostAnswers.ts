import {
  type FetchQueryOptions,
  hashKey,
  type QueryClient,
  type QueryKey,
} from '@tanstack/react-query';
import { wasRejected } from './ApiError.ts';
import { forgetOnUserChange } from './tokens.ts';

/** Where to look for a record that must not be created twice, in case the answer is lost. */
export interface MadeIn<Sent, Made> {
  name: string;
  /** The sent values without the time of the press, if they include one. */
  meant?: ((sent: Sent) => unknown) | undefined;
  /** The cached records that could be the one sent; loaded first if nothing is cached. */
  known: (cache: QueryClient, sent: Sent) => Promise<readonly Made[]>;
  /** The same, but as the server has them now. */
  read: (cache: QueryClient, sent: Sent) => Promise<readonly Made[]>;
}

/**
 * `query` is the query whose data will hold the new record, and `ones` selects the records that could
 * be the one sent, each with its `uuid` or `id`.
 */
export function madeIn<Sent, Made, Listed, Key extends QueryKey>(
  query: Pick<FetchQueryOptions<Listed, Error, Listed, Key>, 'queryKey' | 'queryFn'>,
  ones: (listed: Listed, sent: Sent) => readonly Made[],
  meant?: (sent: Sent) => unknown,
): MadeIn<Sent, Made> {
  // Separate from the screens' own query, which another write may cancel and restart.
  const queryKey = ['lost answers', ...query.queryKey] as unknown as Key;
  const read = (cache: QueryClient) =>
    cache.fetchQuery({ ...query, queryKey, staleTime: 0, gcTime: 0, retry: false });
  return {
    name: hashKey(query.queryKey),
    meant,
    known: async (cache, sent) => {
      // Stale data may lack a record that an earlier write created, which would be taken for the new one.
      const { data, isInvalidated } = cache.getQueryState<Listed>(query.queryKey) ?? {};
      return ones(data === undefined || isInvalidated ? await read(cache) : data, sent);
    },
    read: async (cache, sent) => ones(await read(cache), sent),
  };
}

interface Unanswered {
  sent: unknown;
  /** The component that sent it. */
  form: object | undefined;
  /** The ids of the similar records that existed before. */
  before: ReadonlySet<string>;
}

const unanswered = new Map<string, Unanswered>();
forgetOnUserChange(() => unanswered.clear());

/**
 * Sends a request that creates a record. After a lost connection nobody knows whether the server has
 * it: so this looks for it, both right away and before the same is sent again.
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
  // Sending a form again after its failure means the same record. Any other press means another one: the
  // lost record may already be visible. A write without values is recognised by its component alone.
  const isSame =
    (sent !== undefined && lost?.sent === sent) || (!meant && form && lost?.form === form);
  const before = lost && isSame ? lost.before : new Set((await known(cache, sent)).map(idOf));
  const found = lost && (await findNew(before));
  unanswered.delete(sending);
  if (found) return found;

  try {
    return await request(sent);
  } catch (failure) {
    const isRejected = wasRejected(failure);
    const made = isRejected ? undefined : await findNew(before).catch(() => undefined);
    if (made) return made;
    if (!isRejected) unanswered.set(sending, { sent, form, before });
    throw failure;
  }
}

function idOf(record: unknown): string {
  const { uuid, id } = record as { uuid?: unknown; id?: unknown };
  return String(uuid ?? id);
}

/** Whether a record has all the values that were sent. The server trims names. */
export const saysAll = (record: object, sent: object) =>
  trimmedTexts({ ...record, ...sent }) === trimmedTexts(record);

const trimmedTexts = (record: object) =>
  hashKey([
    JSON.parse(JSON.stringify(record), (_field, value) =>
      typeof value === 'string' ? value.trim() : value,
    ),
  ]);
