/**
 * For polling while the window is hidden. There, a retry would be paused until the window is visible again,
 * and would block all further polling.
 */
export const backgroundRepeats = {
  refetchIntervalInBackground: true,
  retry: (failures: number) => failures < 1 && document.visibilityState !== 'hidden',
};
