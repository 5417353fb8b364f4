import { MessageSquare, SquarePen } from 'lucide-react';
import type { App } from '#/ui/app/app.ts';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';

const screen = lazyScreens(() => import('./screens.ts'));

/** "/chat" and "/chat/<id>", but none of the lists beside them. */
const isConversationPath = (path: string) =>
  /^\/chat(\/(?!(settled|archived|skills)\/?$)[^/]+)?\/?$/.test(path);

export const chat: App = {
  entries: [],
  routes: [
    // One route for both, so that a new chat's page stays when the chat gets its id.
    { path: 'chat/:conversationId?', Component: screen('ChatPage') },
  ],
  search: async () => (await import('./search.tsx')).chatSearch,
  shell: {
    mainPlace: {
      path: '/chat',
      sidebar: { label: 'New chat', icon: SquarePen },
      bottomBar: { label: 'Chat', icon: MessageSquare },
      fillsWindow: isConversationPath,
    },
  },
};
