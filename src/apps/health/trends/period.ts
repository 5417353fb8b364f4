/*
 * Turns the search parameters into the days to show, plus the equally long stretch before them,
 * and puts such periods into words. Days are strings like 2026-03-09, whose alphabetical order is
 * that of the calendar, so they are compared directly. An unknown range or unusable end falls back
 * to a default instead of failing.
 */
import { daysBetween } from '#/ui/dates/calendar.ts';
import { addDays, formatDayLabel, formatMonthLabel, isCalendarDay } from '#/ui/dates/dates.ts';

export interface TrendRange {
  id: string;
  label: string;
  days: number;
}

const thirtyDays = { id: '30', label: '30 days', days: 30 };

export const trendRanges: readonly TrendRange[] = [
  { id: '14', label: '14 days', days: 14 },
  thirtyDays,
  { id: '90', label: '3 months', days: 90 },
  { id: 'year', label: 'Year', days: 366 },
];

/** From `first` to `end`; it is compared with the same number of days starting at `previous`. */
export interface TrendPeriod {
  range: TrendRange;
  end: string;
  first: string;
  previous: string;
}

export function readTrendPeriod(
  search: URLSearchParams,
  today: string,
  fallback: string,
): TrendPeriod {
  const id = search.get('range') ?? fallback;
  const range = trendRanges.find((one) => one.id === id) ?? thirtyDays;
  const asked = search.get('end') ?? '';
  const end = isCalendarDay(asked) && asked < today && asked >= earliestEnd ? asked : today;
  // A year's length depends on its end: 365 days up to 2025-03-01, but 366 up to 2024-02-29.
  const days = range.id === 'year' ? daysBetween(yearBefore(end), end) : range.days;
  // The end counts as one of the days, hence the 1: 14 days up to 9 March start on 24 February.
  const first = addDays(end, 1 - days);
  return { range: { ...range, days }, end, first, previous: addDays(first, -days) };
}

/** From any earlier day, counting back would lead to years with fewer than four digits. */
const earliestEnd = '1003-01-01';

/**
 * 29 February becomes the 28th, since the year before a leap year has no such day.
 */
const yearBefore = (day: string) =>
  `${Number(day.slice(0, 4)) - 1}${day.slice(4).replace('-02-29', '-02-28')}`;

/** "3 Feb" */
export const dayAndMonth = (day: string): string => formatDayLabel(day).slice(4);

/** "8 Feb – today", "20 Dec 2025 – 2 Jan 2026" */
export function periodText({ first, end }: TrendPeriod, today: string): string {
  const withYears = first.slice(0, 4) !== end.slice(0, 4);
  const text = (day: string) =>
    withYears ? `${dayAndMonth(day)} ${day.slice(0, 4)}` : dayAndMonth(day);
  return `${text(first)} – ${end === today ? 'today' : text(end)}`;
}

export function reportPrompt(first: string, end: string): string {
  const inFull = (day: string) => `${Number(day.slice(8))} ${formatMonthLabel(day)}`;
  return `Write a report on my health from ${inFull(first)} to ${inFull(end)}.`;
}
