/** The edges of the screen that belong to the device, for a style made while drawing. */
export const safeAreaInsets = {
  top: 'var(--ostrel-inset-top)',
  bottom: 'var(--ostrel-inset-bottom)',
  left: 'var(--ostrel-inset-left)',
  right: 'var(--ostrel-inset-right)',
} as const;
