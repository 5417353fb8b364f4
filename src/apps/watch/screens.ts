export { FindTitlePage } from './find/FindTitlePage.tsx';
export { WatchLibraryPage } from './library/WatchLibraryPage.tsx';
export { WatchSearchPage } from './library/WatchSearchPage.tsx';
export { ReleaseCalendarPage } from './releases/ReleaseCalendarPage.tsx';
export { WatchTitlePage } from './title/WatchTitlePage.tsx';
export { WatchLayout } from './WatchLayout.tsx';
