/*
 * Merges two sources into one list for the search palette: the loaded chats, filtered here by
 * title, and the server's results for the same query. A map from id to title joins them, so a chat
 * found by both appears once, among the title matches.
 */
import { useMemo } from 'react';
import type { PaletteItem, SearchSource } from '#/ui/app/search.ts';
import { useChatConversations } from '../client.ts';
import { formatChatTitle } from '../records.ts';
import { useChatSearch } from './client.ts';
import { chatPath } from './records.ts';

/** For the search of all apps: chats with the text in their title, then those with it in a message. */
export function useChatResults(query: string): SearchSource {
  const list = useChatConversations();
  const search = useChatSearch(query);
  const items = useMemo(() => {
    const text = query.toLowerCase();
    const titles = new Map<string, string>();
    // An empty query skips the list, as every title includes the empty string.
    for (const chat of (text && list.data) || []) {
      const title = formatChatTitle(chat);
      if (title.toLowerCase().includes(text)) titles.set(chat.id, title);
    }
    for (const { id, title } of search.data ?? []) {
      // A title found above is kept, as it comes from the full record.
      if (!titles.has(id)) titles.set(id, title.trim() || 'Untitled chat');
    }
    return [...titles].map(
      ([id, label]): PaletteItem => ({ id: `chat:${id}`, kind: 'chat', label, to: chatPath(id) }),
    );
  }, [query, list.data, search.data]);
  return {
    id: 'chats',
    label: 'Chats',
    items,
    loading: query !== '' && (list.isLoading || search.isLoading),
    failed: query !== '' && (list.isLoadingError || search.isLoadingError),
  };
}
