import { isCalendarDay, localNoon } from '#/ui/dates/dates.ts';

export interface ProgressPoint {
  /** An instant or a day. */
  date: string;
  value: number;
}

/** The position of each point in a 600 by 160 plot: x by its time, y by its value. */
export function progressPlaces(points: ProgressPoint[]) {
  const timeOf = (date: string) =>
    (isCalendarDay(date) ? localNoon(date) : new Date(date)).getTime();
  const across = shareAmong(points.map(({ date }) => timeOf(date)));
  const up = shareAmong(points.map(({ value }) => value));
  return points.map((point) => ({
    ...point,
    x: 12 + across(timeOf(point.date)) * 576,
    y: 140 - up(point.value) * 120,
  }));
}

function shareAmong(numbers: number[]) {
  const least = Math.min(...numbers);
  const span = Math.max(...numbers) - least || 1;
  return (number: number) => (number - least) / span;
}
