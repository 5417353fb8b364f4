/*
 * Describes the chat app to the shell as one object: routes, widgets, header pieces, search and
 * sidebar. Except for `ChatRoute`, the screens and pieces are named here but come from modules
 * imported on demand, so describing the app does not load them. Small path tests decide which
 * header pieces a page gets.
 */
import { MessageSquare, SquarePen } from 'lucide-react';
import type { App, HeaderPiece, WidgetDefinition } from '#/ui/app/app.ts';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';
import { ChatRoute } from './ChatRoute.tsx';
import { screen } from './lazyScreens.ts';
import { useProjectWidgetChoices, useProjectWidgetNames } from './projects/widgetOptions.tsx';

/**
 * Each loader stands for one module; calling it with the name of an export gives the component.
 */
const skillScreen = lazyScreens(() => import('./skills/screens.ts'));
const widget = lazyScreens(() => import('./widgets.ts'));
// It is on every screen, so it must not import anything of a conversation.
const history = lazyScreens(() => import('./history/pieces.ts'));

/** "/chat" and "/chat/<id>", but not the lists next to them. */
const isConversationPath = (path: string) =>
  /^\/chat(\/(?!(settled|archived|skills)\/?$)[^/]+)?\/?$/.test(path);

/**
 * `Content` is an export of the widgets module. `useNames` and `useChoices` under `perOption` are
 * hooks, so they may be called only while a component renders.
 */
const chatWidgets: WidgetDefinition[] = [
  {
    id: 'chat/recent-chats',
    app: 'chat',
    name: 'Recent chats',
    w: 6,
    h: 4,
    height: 'list',
    actions: ['New chat'],
    Content: widget('RecentChatsWidget'),
  },
  {
    id: 'chat/waiting',
    app: 'chat',
    name: 'Waiting on you',
    w: 4,
    h: 3,
    height: 'list',
    actions: [],
    Content: widget('WaitingChatsWidget'),
  },
  {
    id: 'chat/projects',
    app: 'chat',
    name: 'Projects',
    w: 4,
    h: 4,
    height: 'list',
    actions: ['New project'],
    Content: widget('ChatProjectsWidget'),
  },
  {
    id: 'chat/project-chats',
    app: 'chat',
    name: 'Chats in a project',
    w: 6,
    h: 4,
    height: 'list',
    actions: ['New chat'],
    perOption: {
      prompt: 'Press to choose the project.',
      question: "Which project's chats should it show?",
      useNames: useProjectWidgetNames,
      useChoices: useProjectWidgetChoices,
    },
    Content: widget('ProjectChatsWidget'),
  },
];

/**
 * Anchored at both ends: "/chat" and "/chat/" pass, "/chat/abc" does not.
 */
const isNewChatPath = (path: string) => /^\/chat\/?$/.test(path);
/**
 * The word must end there, so "/chat/skills/notes" passes, but a conversation whose id merely
 * begins with it, as in "/chat/skills2", does not.
 */
const isSkillsPath = (path: string) => /^\/chat\/skills(\/|$)/.test(path);

const header: HeaderPiece[] = [
  {
    // On "/chat/abc" both this piece and the next apply; on "/chat/settled" only the next does.
    isFor: (path) => isConversationPath(path) && !isNewChatPath(path),
    Middle: screen('ChatTitleBar'),
  },
  {
    // "/chat/" has the prefix too, so the new chat page must be ruled out separately.
    isFor: (path) => path.startsWith('/chat/') && !isNewChatPath(path) && !isSkillsPath(path),
    Actions: history('NewChatLink'),
  },
  {
    isFor: isSkillsPath,
    Actions: skillScreen('HeaderVersionsButton'),
    // Goes up one level at a time. "/chat/skills/notes/edit" splits into an empty string, "chat",
    // "skills", "notes" and "edit", so `name` is "notes" and `below` is "edit", and back leads to
    // "/chat/skills/notes". From there it leads to the list, and from the list to the chat. A
    // slash at the end gives an empty part, which counts as none.
    phoneBack: (path) => {
      const [name, below] = path.split('/').slice(3);
      if (below) return { path: `/chat/skills/${name}`, label: 'skill' };
      return name ? { path: '/chat/skills', label: 'Skills' } : { path: '/chat', label: 'Chat' };
    },
  },
];

/**
 * "chat/settled" is not taken for a conversation id although that route comes first: React Router
 * ranks a fixed segment above a parameter.
 */
export const chat: App = {
  entries: [],
  routes: [
    // One route for both, so that a new chat's page stays mounted when the chat gets its id.
    { path: 'chat/:conversationId?', Component: ChatRoute },
    { path: 'chat/projects/:projectId', Component: screen('ChatListPage') },
    { path: 'chat/settled', Component: screen('SettledChatsPage') },
    { path: 'chat/archived', Component: screen('ArchivedChatsPage') },
    { path: 'chat/skills', Component: skillScreen('SkillsPage') },
    { path: 'chat/skills/:name', Component: skillScreen('SkillPage') },
    { path: 'chat/skills/:name/edit', Component: skillScreen('SkillEditPage') },
    { path: 'chat/skills/:name/compare', Component: skillScreen('SkillComparePage') },
    { path: 'chat/skills/:name/change', Component: skillScreen('SkillChangePage') },
    { path: 'chat/skills/:name/uses', Component: skillScreen('SkillUsesPage') },
  ],
  widgets: chatWidgets,
  // Imported when called, so the search code is not loaded with the app's description.
  search: async () => (await import('./search.tsx')).chatSearch,
  // These are the same modules that the lazy screens import, and a module runs only once,
  // whichever import comes first.
  senders: () => Promise.all([import('./screens.ts'), import('./skills/screens.ts')]),
  shell: {
    mainPlace: {
      path: '/chat',
      sidebar: { label: 'New chat', icon: SquarePen },
      bottomBar: { label: 'Chat', icon: MessageSquare },
      fillsWindow: isConversationPath,
    },
    header,
    notices: [history('ChatUpdatedNotice')],
    sidebar: { Content: history('ChatsSidebarSection') },
    phoneSheet: {
      kind: 'chats',
      under: '/chat',
      buttonLabel: 'Chat history',
      title: 'Chat history',
      useFirstLevels: () => [{}],
      useLevelTitle: (level) => (level ? 'Chats' : ''),
      Panel: history('DrawerChatsPanel'),
    },
  },
};
