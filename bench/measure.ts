import type { Page } from '@playwright/test';
import { test } from '../e2e/test.ts';

export interface Figure {
  value: number;
  unit: 'ms' | 'KB' | 'requests' | 'moved';
  /** The highest acceptable value. */
  bound?: number | undefined;
  remark?: string | undefined;
}

/** How soon the next frame should follow a key or a press, in milliseconds. */
export const frameBound = 50;

/** Adds a row to the printed table. */
export function measured(
  what: string,
  value: number,
  unit: Figure['unit'],
  bound?: number,
  remark?: string,
): void {
  writeRow(what, { value, unit, bound, remark });
}

/** Adds a row for an interaction: its longest frame, and how many were late. */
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
  /** CPU time only, without waiting for other programs. */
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
      // After a pause this long no frame was pending, so the work before it delayed none.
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
 * The time that a Playwright command, such as a search by role, takes in the page. Style and layout
 * that it forces early are the page's own work. So is all of a command that runs the page's scripts.
 */
function testsWork({ ts, dur = 0, tdur = 0 }: TraceEvent, events: TraceEvent[]): number {
  const within = events.filter((event) => event.ts >= ts && event.ts < ts + dur);
  if (within.some(({ name, args }) => name === 'FunctionCall' && args?.data?.url)) return 0;
  return within
    .filter(({ name }) => name === 'UpdateLayoutTree' || name === 'Layout')
    .reduce((rest, event) => rest - (event.tdur ?? 0), tdur);
}
