/*
 * Reads, adds, changes and removes shopping preferences on the server. Reading merges the fetched
 * list with the changes still on their way, which are matched by the path of the list. Saving
 * chooses between creating and changing by whether there is an id. Both ways use PreferenceBody,
 * the record without the fields uuid and created_at.
 */
import { readData } from '#/api/appData.ts';
import { create, fieldsAt, recordSender, remove } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { listedIn } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { newLast, type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import { shopping, shoppingQuery, useShoppingWalletMutation } from '../client.ts';
import type { PreferenceBody, ShoppingPreference } from './records.ts';

/**
 * Serves as the address for reading and creating, and as the place under which pending changes are
 * looked up, so these must stay the same.
 */
const preferences = `${shopping}/preferences`;
const preferencePath = (id: string) => preferences + serverPath`/${id}`;

/** As the user has left them, with those that are on their way. */
export const useShoppingPreferences = () =>
  useAsLeft(preferencesQuery(), preferencesAsLeft, preferences);

const preferencesAsLeft = (read: ShoppingPreference[], { list }: OnTheirWay) =>
  list<ShoppingPreference, PreferenceBody>(read, {
    at: preferences,
    // A preference on its way has only the values of its body. The id and the current time
    // complete it, as rows need a uuid and preferenceSourceLabel falls back on created_at.
    made: ({ id: uuid, values }) => ({ ...values, uuid, created_at: new Date().toISOString() }),
    inOrder: newLast,
  });

const preferencesQuery = () =>
  shoppingQuery(['preferences'], ({ signal }) =>
    readData<ShoppingPreference[]>(preferences, signal),
  );

/**
 * Brings a record into the shape that the form edits, so that what is read can be compared with
 * from and to field by field. Empty words become null, as in the form.
 */
const bodyOf = ({ uuid, created_at, ...body }: ShoppingPreference): PreferenceBody => ({
  ...body,
  words: body.words || null,
});

const changePreference = recordSender(
  'shopping/change-preference',
  ({ id }: Edit<PreferenceBody> & { id: string }) => ({
    // The current fields are picked out of the whole list by id.
    read: () => fieldsAt({ read: preferences, id }, bodyOf),
    put: (data) => ({ url: preferencePath(id), method: 'PUT', data }),
    texts: ['words'],
  }),
  { aboutOf: ({ id }) => preferencePath(id) },
);

/** Adds a preference, or changes the one with the given id. */
export const useSavePreference = (
  id: string | undefined,
  options: SaveOptions<Edit<PreferenceBody>>,
) =>
  useShoppingWalletMutation(
    ({ from, to }) =>
      id
        ? changePreference({ id, from, to })
        : listedIn(
            preferencesQuery(),
            create({ url: preferences, data: to, changedBy: `PUT ${preferences}/{uuid}` }),
          ),
    {
      // Comes before the options, so a caller can replace this message with its own.
      ifFailed: ({ to }) => `Could not save “${to.label}” in Shopping.`,
      ...options,
    },
  );

/**
 * The preference may be undefined only so that the hook can always be called. Call mutate only if
 * there is one.
 */
export const useRemovePreference = (preference: ShoppingPreference | undefined) =>
  useShoppingWalletMutation(() => remove(preferencePath(preference?.uuid ?? '')), {
    ifFailed: `Could not remove “${preference?.label}” from Shopping.`,
  });
