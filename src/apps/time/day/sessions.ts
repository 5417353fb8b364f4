/*
 * Turns a day's recorded segments into sessions and lists them together with the saved time
 * entries, ordered by start. `groupAppSessions` walks the segments once and either extends the
 * last session or opens a new one, adding up seconds per app on the way. `topTitleByApp` works
 * separately, from raw desktop spans and the bounds of one session.
 */
import type { DesktopSpan, RecordedApp, TimeEntry, TimeTimeline } from '../records.ts';

export interface SessionApp extends RecordedApp {
  seconds: number;
  category_id: string | null;
}

/** Recorded use without a pause of five minutes. The apps are sorted by time, longest first. */
export interface AppSession {
  kind: 'session';
  start: string;
  end: string;
  /**
   * The sum over the apps, not end minus start: short pauses are left out, and overlapping
   * segments each count in full.
   */
  seconds: number;
  apps: SessionApp[];
}

export type ActivityItem = AppSession | { kind: 'entry'; start: string; entry: TimeEntry };

const longestPause = 300_000;

export function activityItems(timeline: TimeTimeline): ActivityItem[] {
  const entries = timeline.entries.map((entry) => ({
    kind: 'entry' as const,
    start: entry.started_at,
    entry,
  }));
  return [...groupAppSessions(timeline), ...entries].sort(
    (a, b) => Date.parse(a.start) - Date.parse(b.start),
  );
}

/**
 * Looks only at the last group, so the segments must arrive ordered by start. Segments from other
 * sources or without an app id are skipped and leave a gap like any pause.
 */
export function groupAppSessions({ segments }: TimeTimeline): AppSession[] {
  const groups: { start: string; end: string; to: number; apps: Map<string, SessionApp> }[] = [];
  for (const {
    source,
    app_id,
    app_name,
    app_icon,
    category_id,
    started_at,
    ended_at,
  } of segments) {
    if (source !== 'desktop' || !app_id) continue;
    const [from, to] = [Date.parse(started_at), Date.parse(ended_at)];
    let group = groups.at(-1);
    // A pause of exactly five minutes already splits: after an end at 10:00, a segment from 10:04
    // joins the session and one from 10:05 opens a new one.
    if (!group || from - group.to >= longestPause) {
      group = { start: started_at, end: ended_at, to, apps: new Map() };
      groups.push(group);
    }
    // With two recorders, a short segment can be inside a longer one.
    if (to > group.to) Object.assign(group, { to, end: ended_at });
    // Name, icon and category come from the app's first segment in the session. Later segments add
    // only seconds.
    const app = group.apps.get(app_id) ?? {
      app_id,
      app_name,
      app_icon,
      category_id,
      seconds: 0,
    };
    app.seconds += (to - from) / 1000;
    group.apps.set(app_id, app);
  }

  return groups.map(({ start, end, apps }) => {
    const rows = [...apps.values()].sort((a, b) => b.seconds - a.seconds);
    return {
      kind: 'session',
      start,
      end,
      seconds: rows.reduce((sum, app) => sum + app.seconds, 0),
      apps: rows,
    };
  });
}

/** The window title that each app showed longest. Scans the whole day, so only use it for open sessions. */
export function topTitleByApp(
  desktop: DesktopSpan[],
  { start, end }: Pick<AppSession, 'start' | 'end'>,
): Map<string, string> {
  const [from, to] = [Date.parse(start), Date.parse(end)];
  const sums = new Map<string, Map<string, number>>();
  for (const { app_id, title, ignored, started_at, ended_at } of desktop) {
    if (!title || ignored) continue;
    // Counts only the part inside the session. A span from 09:50 to 10:10 gives ten minutes to a
    // session that starts at 10:00, and a span outside gives zero or less.
    const overlap = Math.min(to, Date.parse(ended_at)) - Math.max(from, Date.parse(started_at));
    if (overlap <= 0) continue;
    const titles = sums.get(app_id) ?? new Map<string, number>();
    sums.set(app_id, titles.set(title, (titles.get(title) ?? 0) + overlap));
  }
  // Each inner map has at least one title, so `reduce` needs no initial value. On a tie the title
  // seen first wins.
  return new Map(
    [...sums].map(([app, titles]) => [
      app,
      [...titles].reduce((top, one) => (one[1] > top[1] ? one : top))[0],
    ]),
  );
}
