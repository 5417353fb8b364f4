import type { Page } from '@playwright/test';
import { test } from '../e2e/test.ts';

/** Writes one row of the printed table. */
export function measured(
  what: string,
  value: number,
  unit: 'ms' | 'KB' | 'frames' | 'requests',
): void {
  const digits = unit === 'KB' ? 1 : 0;
  test.info().annotations.push({ type: what, description: `${value.toFixed(digits)} ${unit}` });
}

/** Writes two rows for what was done: the longest of its frames, and how many were late. */
export function measuredFrames(what: string, frames: number[]): void {
  const late = frames.filter((time) => time > 16).length;
  measured(`${what}, longest frame`, Math.max(...frames), 'ms');
  measured(`${what}, over 16 ms among ${frames.length}`, late, 'frames');
}

export function median(values: number[]): number {
  const sorted = [...values].sort((a, b) => a - b);
  return sorted[Math.floor(sorted.length / 2)] ?? Number.NaN;
}

interface TraceEvent {
  name: string;
  tid: number;
  /** In microseconds. */
  ts: number;
  /** The work itself, without waiting for other programs. */
  tdur?: number;
}

/** How long the page's main thread works for each frame while `act` runs, in milliseconds. */
export async function framesWhile(page: Page, act: () => Promise<void>): Promise<number[]> {
  const browser = page.context().browser();
  await browser?.startTracing(page, {
    categories: ['devtools.timeline', 'disabled-by-default-devtools.timeline'],
  });
  await act();
  const trace: { traceEvents: TraceEvent[] } = JSON.parse(String(await browser?.stopTracing()));
  const events = trace.traceEvents.sort((one, other) => one.ts - other.ts);
  const mainThread = events.find(({ name }) => name === 'BeginCommitCompositorFrame')?.tid;
  const frames = [0];
  for (const { name, tid, tdur = 0 } of events) {
    if (tid !== mainThread) continue;
    if (name === 'RunTask') frames.push((frames.pop() ?? 0) + tdur / 1000);
    if (name === 'BeginCommitCompositorFrame') frames.push(0);
  }
  return frames;
}
