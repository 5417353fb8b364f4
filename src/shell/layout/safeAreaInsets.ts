/** The safe area insets of the device, for inline styles. */
export const safeAreaInsets = {
  top: 'var(--ostrel-inset-top)',
  bottom: 'var(--ostrel-inset-bottom)',
  left: 'var(--ostrel-inset-left)',
  right: 'var(--ostrel-inset-right)',
} as const;
