export { RecentPagesWidget } from './home/RecentPagesWidget.tsx';
