export { RecentPostingsWidget } from './overview/RecentPostingsWidget.tsx';
