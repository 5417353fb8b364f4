export { RecentEpisodesWidget } from './RecentEpisodesWidget.tsx';
