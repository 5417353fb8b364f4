export { ChatsSidebarSection, DrawerChatsPanel } from './ChatHistory.tsx';
export { ChatUpdatedNotice } from './ChatUpdatedNotice.tsx';
export { NewChatLink } from './NewChatLink.tsx';
