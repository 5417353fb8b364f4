export {
  ChatProjectsWidget,
  ProjectChatsWidget,
  RecentChatsWidget,
  WaitingChatsWidget,
} from './history/ChatWidgets.tsx';
