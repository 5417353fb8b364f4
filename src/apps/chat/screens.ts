export { ChatPage } from './conversation/ChatPage.tsx';
