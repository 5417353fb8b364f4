/**
 * For a read that is repeated while the window is hidden too. There a retry would wait until the
 * window is shown again, and hold up every repeat behind it.
 */
export const backgroundRepeats = {
  refetchIntervalInBackground: true,
  retry: (failures: number) => failures < 1 && document.visibilityState !== 'hidden',
};
