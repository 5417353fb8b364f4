/*
 * Supplies the chat part of the app's search: its results, one fixed action, and a way to take the
 * typed text to a new chat as a draft.
 */
import { SquarePen } from 'lucide-react';
import type { AppSearch, PaletteItem } from '#/ui/app/search.ts';
import { useChatResults } from './history/useChatResults.ts';
import { chatHandoffState } from './shared/handoff.ts';

const actions: PaletteItem[] = [
  {
    id: 'do:new-chat',
    kind: 'action',
    label: 'New chat',
    to: '/chat',
    icon: <SquarePen size={16} />,
  },
];

export const chatSearch: AppSearch = {
  useResults: useChatResults,
  // Returns the same array each time, so its identity never changes between renders.
  useActions: () => actions,
  ask: (text) => ({ to: '/chat', handoff: chatHandoffState({ kind: 'draft', text }) }),
};
