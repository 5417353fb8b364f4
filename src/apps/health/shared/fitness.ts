import { keepPreviousData } from '@tanstack/react-query';
import { readData } from '#/api/appData.ts';
import { appSave } from '#/api/appSave.ts';
import { create, recordSender } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { type Call, drawnAs, listedIn } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { type Addition, type newLast, type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { SaveOptions } from '#/api/useSave.ts';

/** Body and Exercise share a part of the server's interface, and a query key. Both build on this file. */

export const fitnessRoot = '/api/v1/fitness';

export const fitnessKeys = {
  all: ['fitness'] as const,
  read: (userId: string, path: string, params: object | string = {}) =>
    ['fitness', userId, path, params] as const,
};

export const fitnessGet = <T>(path: string, params?: object, signal?: AbortSignal) =>
  readData<T>(fitnessRoot + path, signal, params);

/** Disabled while there is no path. */
export const fitnessQuery = <T>(path: string | null, params: object = {}) =>
  userQuery(
    (user) => fitnessKeys.read(user, path ?? '', params),
    ({ signal }) => fitnessGet<T>(path ?? '', params, signal),
    path !== null,
  );

/** For a part of a list: the last answer stays visible while one for other parameters loads. */
export const fitnessPart = <T>(path: string, params: object) => ({
  ...fitnessQuery<T>(path, params),
  placeholderData: keepPreviousData,
});

/** With the changes of its records that are on their way. */
export const useFitnessQuery = <T>(path: string | null) => useAsLeft(fitnessQuery<T>(path));

/** How a list is drawn in which a press deletes at once, without a question. */
export const rowsAsLeft =
  <One extends { uuid: string }, Fields = Omit<One, 'uuid'>>(
    path: string,
    made = ({ id, values }: Addition<Fields>): One | undefined =>
      ({ ...values, uuid: id }) as unknown as One,
    order: { inOrder?: typeof newLast } = {},
  ) =>
  (read: One[], { list, isRemoved }: OnTheirWay): One[] => {
    const at = fitnessRoot + path;
    const rows = list<One, Fields>(read, { at, made, ...order });
    const isGone = ({ uuid }: One) => isRemoved(`${at}/${uuid}`);
    return rows.some(isGone) ? rows.filter((one) => !isGone(one)) : rows;
  };

/** A save after which all fitness queries are refetched; it is pending until they are done. */
export const useFitnessSave = appSave({ changes: fitnessKeys.all });

interface ListOptions<Fields extends object> {
  /** Parameters of the query that lists new records, or this one. */
  params?: (made?: Fields) => object;
  /** Fetches the latest version of a record, if it has no path of its own or is sent otherwise. */
  read?: (id: string) => Promise<Fields | undefined>;
  method?: 'PATCH' | 'PUT';
  /** The fields of a record to send: all of them, also for a PATCH. */
  sent: (record: Fields) => Fields;
  texts?: readonly (keyof Fields & string)[];
}

export type FitnessList<Fields extends object> = ReturnType<typeof fitnessList<Fields>>;

/** Tells how the records at a path are added and changed. */
export function fitnessList<Fields extends object>(path: string, options: ListOptions<Fields>) {
  const { params = () => ({}), method = 'PATCH', sent, texts } = options;
  const { read = (id) => fitnessGet<Fields>(path + serverPath`/${id}`) } = options;
  const url = fitnessRoot + path;
  const recordUrl = ({ id }: { id: string }) => url + serverPath`/${id}`;
  const change = recordSender(
    `fitness${path}`,
    ({ id }: Edit<Fields> & { id: string }) => ({
      read: () => read(id),
      put: (data) => ({ url: recordUrl({ id }), method, data: sent(data) }),
      texts,
    }),
    { aboutOf: (record) => recordUrl(record) },
  );
  const add = ({ to }: Edit<Fields>) =>
    create({
      url,
      data: sent(to),
      listed: { url, params: params(to) },
      changedBy: `${method} ${url}/{uuid}`,
    });
  return {
    list: () => fitnessQuery(path, params()),
    add,
    // Drawn as a whole: a list of rows may have new ids after each save.
    change: (sent: Edit<Fields> & { id: string }) =>
      drawnAs(change(sent), recordUrl(sent), sent.to),
  };
}

/** Adds a record to a list or, given an id, changes one. */
export const useSaveIn = <Fields extends object, Saved>(
  { list, add, change }: FitnessList<Fields>,
  id: string | undefined,
  options: SaveOptions<Edit<Fields>, Saved>,
) =>
  useFitnessSave<Edit<Fields>, Saved>(
    (edit) => (id ? change({ id, ...edit }) : listedIn(list(), add(edit))) as Call<Saved>,
    options,
  );
