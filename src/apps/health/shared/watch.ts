import { lazyScreen } from '#/ui/page/lazyScreen.tsx';

/** Exercise's first column. It is fetched when it is rendered, so it needs an `AppPiece` around it. */
export const WatchTodayPanel = lazyScreen(
  async () => (await import('../readings/steps/WatchTodayPanel.tsx')).WatchTodayPanel,
);

/** The `Content` of Exercise's widget about the watch. */
export const WatchExerciseWidget = lazyScreen(
  async () => (await import('../readings/widgets.ts')).WatchExerciseWidget,
);
