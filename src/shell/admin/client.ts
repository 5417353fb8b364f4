import {
  keepPreviousData,
  type Query,
  type QueryClient,
  useIsFetching,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import {
  type AiAdminSettings,
  type AiAdminSettingsChange,
  getAiSettings,
  saveAiSettings,
} from '#/api/aiAdmin.ts';
import type { Answer } from '#/api/apiRequest.ts';
import { readData, useWrite } from '#/api/appData.ts';
import { type ChatModel, listChatModels, saveChatModels } from '#/api/chatModels.ts';
import { approveUser, listUsers } from '#/api/iam.ts';
import { type Edit, merged } from '#/api/newest.ts';
import { userQuery } from '#/api/userQuery.ts';
import { useAutosaveQueue } from '#/ui/autosave/useAutosaveQueue.ts';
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

/** Cancels running queries first: one that started before the save would restore the old data. */
function putSaved(cache: QueryClient, queryKey: readonly unknown[], data: unknown): void {
  cache.cancelQueries({ queryKey });
  cache.setQueryData(queryKey, data);
}

const settingsQuery = () =>
  userQuery(
    (user) => ['admin-settings', user],
    async ({ signal }) => (await getAiSettings(signal)).data,
  );

export const useAdminSettings = () => useQuery({ ...settingsQuery(), retry: false });

interface AutosaveOptions {
  /** Whether Chat and Journal must check again if their providers are configured. */
  refreshesProviderStatus: boolean;
}

/** The save queue for one block of provider settings. */
export function useAdminSettingsAutosave({ refreshesProviderStatus }: AutosaveOptions) {
  const cache = useQueryClient();
  const { queryKey } = settingsQuery();
  return useAutosaveQueue<AiAdminSettingsChange, Answer<AiAdminSettings>>({
    submit: saveAiSettings,
    // Setting a key and removing it change the same field.
    fieldOf: (field) => field.replace(/^remove_/, ''),
    fallbackError: 'Unable to save settings. Please try again.',
    onSaved: ({ data }) => {
      putSaved(cache, queryKey, data);
      if (!refreshesProviderStatus) return;
      cache.invalidateQueries({ queryKey: ['ai-chat-status'] });
      cache.invalidateQueries({ queryKey: ['journal-status'] });
    },
  });
}

const chatModelsKey = ['admin-chat-models'];

export const useAdminChatModels = () =>
  useQuery({
    queryKey: chatModelsKey,
    queryFn: async ({ signal }) => (await listChatModels(true, signal)).data,
  });

type ChatModels = readonly ChatModel[];

/** Applies the user's changes to the server's latest list. */
export const useSaveChatModels = (onSaved: (sent: Edit<ChatModels>) => void) =>
  useWrite(
    async ({ from, to }: Edit<ChatModels>) => {
      const now = { models: (await listChatModels(true)).data };
      const { models } = merged<{ models: ChatModels }>({ models: from }, { models: to }, now);
      return (await saveChatModels(withOneDefault(models, to))).data;
    },
    {
      changes: ['chat-models'],
      waitsForReads: false,
      store: (models, _sent, cache) => putSaved(cache, chatModelsKey, models),
      failedAfterLeaving: () => ({ message: 'Could not save the chat models.' }),
      // The screen's own text already explains what the server expects.
      reasonOf: () => undefined,
      onSaved,
    },
  );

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

export const useApproveUser = () =>
  useWrite(async (userId: string) => (await approveUser(userId)).data, {
    changes: ['admin-users'],
  });
