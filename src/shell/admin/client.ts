import {
  keepPreviousData,
  type Query,
  type QueryKey,
  useIsFetching,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import {
  type AiAdminSettings,
  type AiAdminSettingsChange,
  aiSettingsPath,
  getAiSettings,
} from '#/api/aiAdmin.ts';
import { readData } from '#/api/appData.ts';
import { recordSender, request } from '#/api/calls.ts';
import { adminModelsPath, type ChatModel, listChatModels } from '#/api/chatModels.ts';
import { listUsers } from '#/api/iam.ts';
import type { UserListItem } from '#/api/iamRecords.ts';
import { isSame } from '#/api/isSame.ts';
import { type Edit, editTo, pick } from '#/api/merging.ts';
import { type Call, setting } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useOnTheirWay } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import { type SavedForm, useSave } from '#/api/useSave.ts';
import type { SearchUsage, StorageUsage, TokenUsage } from './records.ts';

// Every key starts with "admin-", so that "Refresh" can find the queries. No key contains the token,
// so that a token renewal does not reset a half-typed setting.

const isAdminRead = ({ queryKey: [first] }: Pick<Query, 'queryKey'>) =>
  typeof first === 'string' && first.startsWith('admin-');

/** Refetches everything shown on the administration page. */
export function useRefreshAdmin() {
  const cache = useQueryClient();
  return {
    refreshing: useIsFetching({ predicate: isAdminRead }) > 0,
    refresh: () => cache.invalidateQueries({ predicate: isAdminRead }),
  };
}

export const useSearchUsage = (days: number) =>
  useAdminRead<SearchUsage>('search-usage', { days }, everyMinute);

export const useTokenUsage = (days: number) =>
  useAdminRead<TokenUsage>('token-usage', { days }, everyMinute);

export const useAdminStorage = () => useAdminRead<StorageUsage>('storage');

const everyMinute = { refetchInterval: 60_000 };

function useAdminRead<Data>(
  name: 'search-usage' | 'token-usage' | 'storage',
  params?: { days: number },
  options: { refetchInterval?: number } = {},
) {
  const usage = userQuery(
    (user) => [`admin-${name}`, user, ...Object.values(params ?? {})],
    ({ signal }) => readData<Data>(`/api/v1/ai/admin/${name}`, signal, params),
  );
  return useQuery({ ...usage, retry: false, ...options });
}

const settingsQuery = () =>
  userQuery(
    (user) => ['admin-settings', user],
    async ({ signal }) => (await getAiSettings(signal)).data,
  );

export const useAdminSettings = () => useQuery({ ...settingsQuery(), retry: false });

export const failedToSave = 'Unable to save settings. Please try again.';

/** Saves the settings of one provider. `readyKeys` are the queries of whether it can be used. */
export function useSaveAiSettings(settings: AiAdminSettings, readyKeys: readonly QueryKey[] = []) {
  // A key is never read, so that nothing tells whether it has changed.
  const callOf = (to: AiAdminSettingsChange): Call<AiAdminSettings> => ({
    ...setting(
      changeSettings(editTo(pick({ ...settings, ...pending }, Object.keys(settings)), to)),
      // Setting a key and removing it change the same field.
      Object.keys(to).map((field) => field.replace(/^remove_/, '')),
    ),
    isSecret: true,
  });
  const saving = useSave(callOf, {
    changes: readyKeys,
    store(settings, _sent, cache) {
      const { queryKey } = settingsQuery();
      // One that started before the save would restore the old settings.
      void cache.cancelQueries({ queryKey });
      cache.setQueryData(queryKey, settings);
    },
    ifFailed: 'Unable to save settings.',
  });
  const pending = saving.isPending ? saving.variables : {};
  return {
    ...saving,
    pending,
    save(change: AiAdminSettingsChange, whenSaved: () => void) {
      // Leaving a field after Enter saves the same.
      if (!isSame(pending, change)) saving.mutateForAnswer(change, whenSaved);
    },
  };
}

const changeSettings = recordSender('admin/settings', ({ to }: Edit<AiAdminSettingsChange>) => ({
  read: async (): Promise<AiAdminSettingsChange> => (await getAiSettings()).data,
  put: (all) => ({ url: aiSettingsPath, method: 'PUT', data: pick(all, Object.keys(to)) }),
  setsFields: true,
}));

const chatModelsKey = ['admin-chat-models'];

export const useAdminChatModels = () =>
  useQuery({
    queryKey: chatModelsKey,
    queryFn: async ({ signal }) => (await listChatModels(true, signal)).data,
  });

type ChatModels = readonly ChatModel[];

/** Applies the user's changes to the server's latest list. */
const changeModels = recordSender('admin/chat-models', ({ to }: Edit<{ models: ChatModels }>) => ({
  read: async () => ({ models: (await listChatModels(true)).data as ChatModels }),
  put: ({ models }) => ({
    url: adminModelsPath,
    method: 'PUT',
    data: { models: withOneDefault(models, to.models) },
  }),
}));

export const useSaveChatModels = (form: SavedForm) =>
  useSave(changeModels, {
    form,
    changes: [['chat-models'], chatModelsKey],
    store: (_answer, { to }, cache) => cache.setQueryData(chatModelsKey, to.models),
    ifFailed: 'Could not save the chat models.',
    // The screen's own text already explains what the server expects.
    reasonOf: () => undefined,
  });

/** If another model was made the default elsewhere, the user's choice wins. */
function withOneDefault(models: ChatModels, wished: ChatModels): ChatModels {
  if (models.filter((model) => model.default).length < 2) return models;
  const chosen = wished.find((model) => model.default)?.id;
  return models.map((model) => ({ ...model, default: model.id === chosen }));
}

/** One page of accounts; the previous page stays visible until it has loaded. */
export function useUsers(page: number) {
  const users = userQuery(
    (user) => ['admin-users', user, page],
    async ({ signal }) => (await listUsers({ page, page_size: 25 }, signal)).data,
  );
  return useQuery({ ...users, placeholderData: keepPreviousData });
}

const approvalUrl = ({ id }: UserListItem) => serverPath`/api/v1/iam/user/${id}/approve`;

/** Tells whether an account is being approved: its button stays pressed until the server has done it. */
export function useIsApproving(): (user: UserListItem) => boolean {
  const { sent } = useOnTheirWay('/api/v1/iam/user');
  return (user) => sent(approvalUrl(user)).length > 0;
}

export const useApproveUser = () =>
  useSave(
    (user: UserListItem) =>
      request<{ name: string }>({ url: approvalUrl(user), method: 'POST', isRepeatable: true }),
    {
      changes: ['admin-users'],
      ifFailed: ({ name }) => `Could not approve ${name}.`,
    },
  );
