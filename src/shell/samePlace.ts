/** In px. */
const drift = 20;

/** Whether two presses were made with the finger in one place. */
export const isSamePlace = (one: MouseEvent, other: MouseEvent): boolean =>
  Math.hypot(one.x - other.x, one.y - other.y) < drift;
