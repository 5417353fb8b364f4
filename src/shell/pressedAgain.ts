import { rest } from '#/ui/page/rest.ts';

/** In px. */
const drift = 20;

/** Whether a click goes on with a series of presses in one place. */
export const isPressedAgain = (last: MouseEvent | undefined, next: MouseEvent): boolean =>
  last !== undefined &&
  next.timeStamp - last.timeStamp < rest &&
  Math.hypot(next.x - last.x, next.y - last.y) < drift;
