import type { ToolSegment } from './segments.ts';

/** In milliseconds, as measured by the server or else by this device. */
export function stepDuration({ step, startedAt, endedAt }: ToolSegment, now: number) {
  if (step.status !== 'running' && typeof step.duration_ms === 'number') return step.duration_ms;
  return startedAt === undefined ? undefined : Math.max(0, (endedAt ?? now) - startedAt);
}

/** From the first start to the last end. Stored calls have no times: their durations are added up. */
export function groupDuration(calls: readonly ToolSegment[], now: number): number {
  const starts = calls.flatMap(({ startedAt }) => startedAt ?? []);
  if (starts.length < calls.length) {
    return calls.reduce((sum, call) => sum + (stepDuration(call, now) ?? 0), 0);
  }
  const ends = calls.map(
    ({ step, startedAt = 0, endedAt }) => endedAt ?? startedAt + (step.duration_ms ?? 0),
  );
  const end = calls.some(({ step }) => step.status === 'running') ? now : Math.max(...ends);
  return Math.max(0, end - Math.min(...starts));
}

/** "42s", "1m 5s" */
export function formatReplyDuration(ms: number): string {
  const seconds = Math.round(ms / 1000);
  return seconds < 60 ? `${seconds}s` : `${Math.floor(seconds / 60)}m ${seconds % 60}s`;
}

/** "4.2s", "42s", "3m 05s" */
export function formatStepDuration(ms: number): string {
  const tenths = Math.round(Math.max(0, ms) / 100);
  if (tenths < 100) return `${(tenths / 10).toFixed(1)}s`;
  const seconds = Math.round(ms / 1000);
  if (seconds < 60) return `${seconds}s`;
  return `${Math.floor(seconds / 60)}m ${String(seconds % 60).padStart(2, '0')}s`;
}
