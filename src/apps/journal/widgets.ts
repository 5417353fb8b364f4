export { RecentEntriesWidget } from './RecentEntriesWidget.tsx';
