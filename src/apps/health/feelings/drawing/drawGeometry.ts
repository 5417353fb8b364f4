import { toIsoDate } from '#/ui/dates/dates.ts';
import type { FeelingDay } from '../records.ts';
import { clamp, hour, minute, type Point } from './points.ts';

/** In the chart's units. Pointer positions count from `top` to `bottom`; 100 is at `high`, 0 at `low`. */
export const drawCanvasLayout = { height: 300, left: 12, top: 32, bottom: 270, high: 58, low: 244 };

export const timeStep = 5 * minute;

type Day = Pick<FeelingDay, 'date' | 'open' | 'window'>;

/** Whether the day is open and three hours of it have passed. */
export function isDayDrawable(day: Day | undefined, now: number): boolean {
  if (!day?.open) return false;
  return Math.min(now, Date.parse(day.window.end)) - Date.parse(day.window.start) >= 3 * hour;
}

export type DrawGeometry = ReturnType<typeof drawGeometry>;

/** Today's canvas ends now. */
export function drawGeometry(day: Day, now: number, width: number) {
  const { left, high, low } = drawCanvasLayout;
  const right = width - left;
  const today = day.date === toIsoDate(now);
  const start = Date.parse(day.window.start);
  const end = today ? Math.max(start, now) : Date.parse(day.window.end);
  return {
    today,
    start,
    end,
    width,
    right,
    x: (at: number) => left + ((at - start) / Math.max(1, end - start)) * (right - left),
    y: (value: number) => low - (value / 100) * (low - high),
    sample(x: number, y: number, snap: boolean): Point {
      const at = start + clamp((x - left) / (right - left), 0, 1) * (end - start);
      const step = snap ? timeStep : 1;
      return {
        at: clamp(Math.round(at / step) * step, start, end),
        value: clamp(((low - y) / (low - high)) * 100),
      };
    },
  };
}
