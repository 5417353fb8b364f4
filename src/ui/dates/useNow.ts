import { useLayoutEffect, useState } from 'react';
import { toIsoDate } from './dates.ts';

const halfAMinute = 30_000;

/**
 * The current time in milliseconds, updated every `interval` and when the page becomes visible again.
 * Everything with the same interval shares a timer, so two running clocks show the same second. While
 * not `enabled`, the time doesn't change.
 */
export function useNow(interval = halfAMinute, enabled = true): number {
  const [now, setNow] = useState(() => recentTime(clockOf(interval)));
  useLayoutEffect(() => (enabled ? followClock(interval, setNow) : undefined), [interval, enabled]);
  return now;
}

/**
 * The current day, in the device's zone or as returned by `dayOf`, a function outside any component.
 * Re-renders only when the day changes, not with every tick.
 */
export function useToday(dayOf: (time: number) => string = toIsoDate): string {
  const [today, setToday] = useState(() => dayOf(recentTime(clockOf(halfAMinute))));
  useLayoutEffect(() => followClock(halfAMinute, (time) => setToday(dayOf(time))), [dayOf]);
  return today;
}

/** In winter and in summer. Not the zone's name: asking for that takes longer than drawing a row. */
const offsets = () => [0, 6].map((month) => new Date(2026, month).getTimezoneOffset()).join();

/** Draws the times of a component again when the device is in another zone, as after a flight. */
export const useZone = () => useToday(offsets);

interface Clock {
  time: number;
  /** The time last passed to the listeners. */
  told: number;
  listeners: Set<(time: number) => void>;
  stop?: () => void;
}

const clocks = new Map<number, Clock>();

function clockOf(interval: number): Clock {
  const clock = clocks.get(interval) ?? { time: 0, told: 0, listeners: new Set() };
  clocks.set(interval, clock);
  return clock;
}

/** A screen that opens between two slow ticks must not start with an old time. */
function recentTime(clock: Clock): number {
  if (Math.abs(Date.now() - clock.time) >= 1000) clock.time = Date.now();
  return clock.time;
}

/** Calls `listener` immediately and at every tick, until the returned function is called. */
export function followClock(interval: number, listener: (time: number) => void): () => void {
  const clock = clockOf(interval);
  if (clock.listeners.size === 0) start(clock, interval);
  if (recentTime(clock) !== clock.told) tellAll(clock);
  clock.listeners.add(listener);
  listener(clock.time);
  return () => {
    clock.listeners.delete(listener);
    if (clock.listeners.size === 0) clock.stop?.();
  };
}

function start(clock: Clock, interval: number): void {
  const tick = () => {
    clock.time = Date.now();
    tellAll(clock);
  };
  const timer = setInterval(tick, interval);
  document.addEventListener('visibilitychange', tick);
  clock.stop = () => {
    clearInterval(timer);
    document.removeEventListener('visibilitychange', tick);
  };
}

function tellAll(clock: Clock): void {
  clock.told = clock.time;
  for (const listener of clock.listeners) listener(clock.time);
}
