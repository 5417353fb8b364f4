import { useCallback, useState } from 'react';
import type { ChatSession } from '../records.ts';

export type ChatSelection = ReturnType<typeof useChatSelection>;

/** The selected chats of a page, in the order of selection, without those that have left the page. */
export function useChatSelection(chats: readonly ChatSession[], phone: boolean) {
  const [ids, setIds] = useState<string[]>([]);
  const [isAskedFor, setAskedFor] = useState(false);
  const selected = ids.flatMap((id) => chats.find((chat) => chat.id === id) ?? []);
  return {
    selected,
    /** On a phone, a tap selects a chat instead of opening it. */
    isModeOn: phone && (isAskedFor || selected.length > 0),
    toggle: useCallback(
      (id: string) =>
        setIds((now) => (now.includes(id) ? now.filter((one) => one !== id) : [...now, id])),
      [],
    ),
    begin: () => setAskedFor(true),
    untick: () => setIds([]),
    end: () => {
      // Not what was selected while a change of these was on its way.
      setIds((now) => now.filter((id) => !ids.includes(id)));
      setAskedFor(false);
    },
  };
}
