import type { Page } from '@playwright/test';
import { test } from '../e2e/test.ts';

export interface Figure {
  value: number;
  unit: 'ms' | 'KB' | 'requests' | 'moved';
  /** What it should be at most. */
  bound?: number | undefined;
  remark?: string | undefined;
}

/** The next frame follows a key or a press within so many milliseconds. */
export const frameBound = 50;

/** Writes one row of the printed table. */
export function measured(
  what: string,
  value: number,
  unit: Figure['unit'],
  bound?: number,
  remark?: string,
): void {
  writeRow(what, { value, unit, bound, remark });
}

/** Writes the row for what was done: the longest of its frames, and how many were late. */
export function measuredFrames(what: string, frames: number[], bound = frameBound): void {
  const late = frames.filter((time) => time > 16).length;
  const remark = `longest of ${frames.length} frames; ${late} over 16 ms`;
  writeRow(what, { value: Math.max(...frames), unit: 'ms', bound, remark });
}

function writeRow(what: string, figure: Figure): void {
  test.info().annotations.push({ type: what, description: JSON.stringify(figure) });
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
  dur?: number;
  /** The work itself, without waiting for other programs. */
  tdur?: number;
  args?: { data?: { url?: string } };
}

/** How long the page's main thread works for each frame while `act` runs, in milliseconds. */
export async function framesWhile(page: Page, act: () => Promise<void>): Promise<number[]> {
  const browser = page.context().browser();
  await browser?.startTracing(page, {
    categories: ['devtools', 'devtools.timeline', 'disabled-by-default-devtools.timeline'],
  });
  await act();
  const trace: { traceEvents: TraceEvent[] } = JSON.parse(String(await browser?.stopTracing()));
  const events = trace.traceEvents.sort((one, other) => one.ts - other.ts);
  const mainThread = events.find(({ name }) => name === 'BeginCommitCompositorFrame')?.tid;
  return framesOf(events.filter(({ tid }) => tid === mainThread));
}

function framesOf(events: TraceEvent[]): number[] {
  const frames = [0];
  const count = (microseconds: number) => frames.push((frames.pop() ?? 0) + microseconds / 1000);
  let idleSince = Number.POSITIVE_INFINITY;
  for (const event of events) {
    const { name, ts, dur = 0, tdur = 0 } = event;
    if (name === 'RunTask') {
      // After so long a rest nothing was waiting to be drawn: what came before delays no frame.
      if (ts - idleSince > frameBound * 1000 && frames.at(-1)) frames.push(0);
      idleSince = ts + dur;
      count(tdur);
    }
    if (name === 'DevToolsSession::DispatchProtocolCommandImpl') count(-testsWork(event, events));
    if (name === 'BeginCommitCompositorFrame') frames.push(0);
  }
  return frames;
}

/**
 * What a command of Playwright's, such as a search by role, takes in the page. Style and layout
 * that it brings forward are the page's own work, and so is all of one that runs the page's scripts.
 */
function testsWork({ ts, dur = 0, tdur = 0 }: TraceEvent, events: TraceEvent[]): number {
  const within = events.filter((event) => event.ts >= ts && event.ts < ts + dur);
  if (within.some(({ name, args }) => name === 'FunctionCall' && args?.data?.url)) return 0;
  return within
    .filter(({ name }) => name === 'UpdateLayoutTree' || name === 'Layout')
    .reduce((rest, event) => rest - (event.tdur ?? 0), tdur);
}
