export { WatchingNowWidget } from './library/WatchingNowWidget.tsx';
export { UpcomingReleasesWidget } from './releases/UpcomingReleasesWidget.tsx';
