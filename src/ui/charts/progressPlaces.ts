import { isCalendarDay, localNoon } from '#/ui/dates/dates.ts';

export interface ProgressPoint {
  /** An instant or a day. */
  date: string;
  value: number;
}

/** Where each point lies in a drawing of 600 by 160: by its time across, by its value upwards. */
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
