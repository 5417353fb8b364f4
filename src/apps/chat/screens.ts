export { ChatPage } from './conversation/ChatPage.tsx';
export { ChatTitleBar } from './history/ChatTitleBar.tsx';
export { ArchivedChatsPage, ChatListPage, SettledChatsPage } from './projects/ChatListPage.tsx';
