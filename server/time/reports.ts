/*
 * Computes reports and timelines from a user's entries and recorded window use. Both start from
 * `readDay`, which cuts everything to one local day, sorts the windows by the rules and removes
 * the time that entries cover. `reportOf` then adds up the milliseconds by category, app and
 * title, while `timelineOf` joins neighbouring pieces. Nothing is stored, so a changed rule also
 * affects days long past.
 */
import type { AppUsage, TimeReport, TimeTimeline } from '#/apps/time/records.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { boundsOfDay } from '../days.ts';
import type { Tracker } from './tracker.ts';

/** How the time of some days was spent. */
export function reportOf(tracker: Tracker, dates: string[], zone: string): TimeReport {
  // Sums stay in milliseconds until `ranked` rounds them, so that many short pieces don't each
  // lose a fraction.
  const categories = new Map<string, number>();
  const apps = new Map<string, Record<'titles' | 'unsorted' | 'categories', Map<string, number>>>();
  const days = dates.map((date) => {
    const { logged, counted } = readDay(tracker, date, zone);
    for (const { entry, from, to } of logged) add(categories, entry.category_id, to - from);
    for (const { app, title, category, from, to } of counted) {
      const use = apps.get(app) ?? {
        titles: new Map(),
        unsorted: new Map(),
        categories: new Map(),
      };
      apps.set(app, use);
      // Use without a title is collected under an empty key. It counts towards the app's seconds
      // but is left out of its list of titles.
      add(use.titles, title ?? '', to - from);
      if (category) {
        add(categories, category, to - from);
        add(use.categories, category, to - from);
      } else add(use.unsorted, title ?? '', to - from);
    }
    // Entries and counted use don't overlap, so they can simply be added. Ignored windows are in
    // neither list.
    const total = [...logged, ...counted].reduce((all, { from, to }) => all + to - from, 0);
    return { date, total_seconds: Math.round(total / 1000) };
  });

  // The app's category is the one that took most of its time, since rules on titles can spread one
  // app over several. It's null if no rule sorted any of its use.
  const usage = [...apps].map(
    ([id, use]): AppUsage => ({
      ...appOf(tracker, id),
      seconds: sum(ranked(use.titles)),
      category_id: ranked(use.categories)[0]?.key ?? null,
      unsorted_seconds: sum(ranked(use.unsorted)),
      titles: ranked(use.titles)
        .filter(({ key }) => key)
        .slice(0, 10)
        .map(({ key, seconds }) => ({ title: key, seconds })),
    }),
  );
  const unsorted = [...apps].flatMap(([id, use]) =>
    ranked(use.unsorted).map(({ key, seconds }) => ({
      ...appOf(tracker, id),
      title: key || null,
      seconds,
    })),
  );
  // Each figure is rounded by itself, so the categories and the unsorted time may differ from the
  // total by some seconds.
  return {
    days,
    total_seconds: days.reduce((all, day) => all + day.total_seconds, 0),
    categories: ranked(categories).map(({ key, seconds }) => ({ category_id: key, seconds })),
    apps: usage.sort(mostFirst),
    unsorted_seconds: sum(unsorted),
    unsorted_top: unsorted.sort(mostFirst).slice(0, 12),
  };
}

/** The timeline of some days. */
export function timelineOf(tracker: Tracker, dates: string[], zone: string): TimeTimeline {
  const days = dates.map((date) => readDay(tracker, date, zone));
  // Neighbouring pieces become one segment if app and category agree and one starts exactly where
  // the other ends. Titles may differ, and a piece that was cut at midnight is joined again.
  const segments: ReturnType<typeof readDay>['counted'] = [];
  for (const span of days.flatMap((day) => day.counted)) {
    const last = segments.at(-1);
    if (last?.app === span.app && last.category === span.category && last.to === span.from)
      last.to = span.to;
    else segments.push({ ...span });
  }
  // Entries keep their full stored times here, whereas segments and windows are cut to the
  // requested days. Ignored windows stay in `desktop`, marked as such.
  return {
    entries: [...new Set(days.flatMap((day) => day.logged.map(({ entry }) => entry)))],
    segments: segments.map((one) => ({
      source: 'desktop',
      ...appOf(tracker, one.app),
      category_id: one.category,
      ...instants(one),
    })),
    desktop: days
      .flatMap((day) => day.windows)
      .map((one) => ({
        app_id: one.app,
        title: one.title,
        ignored: one.ignored,
        ...instants(one),
      })),
  };
}

interface Stretch {
  from: number;
  to: number;
}

/** A day split at its midnights and sorted by the rules; `counted` is the use that no entry covers. */
function readDay(tracker: Tracker, date: string, zone: string) {
  // The bounds are those of the local day, which lasts 23 or 25 hours when the clocks change.
  const bounds = boundsOfDay(date, zone);
  const [start, end] = [Date.parse(bounds.start), Date.parse(bounds.end)];
  // Keeps what touches the day and trims it to the bounds. It works on copies, so stored records
  // keep their times. The order by start is what `outside` relies on.
  const cut = <T extends Stretch>(all: T[]) =>
    all
      .filter(({ from, to }) => from < end && to > start)
      .map((one) => ({ ...one, from: Math.max(one.from, start), to: Math.min(one.to, end) }))
      .sort((a, b) => a.from - b.from);

  const logged = cut(
    tracker.entries.list().map((entry) => {
      // A running entry lasts until now. If its start is ahead of the clock, it has no length
      // instead of a negative one.
      const from = Date.parse(entry.started_at);
      return {
        entry,
        from,
        to: entry.ended_at ? Date.parse(entry.ended_at) : Math.max(from, tracker.now().getTime()),
      };
    }),
  );
  const rules = tracker.rulesInOrder();
  // Spans are stored by the UTC day on which they start, so neighbouring days are read too. In
  // Berlin, 29 March 2026 begins at 23:00 UTC on the 28th, and a span from the 27th may still run
  // into it. The day after matters for zones behind UTC.
  const windows = cut(
    [-2, -1, 0, 1].flatMap((step) => tracker.spans.get(addDays(date, step))?.spans ?? []),
  ).map((span) => {
    // The first rule that fits decides, hence the need for `rulesInOrder`. A condition that is
    // null fits everything, and a title text is found anywhere in the title, whatever its case.
    const rule = rules.find(
      ({ app_id, title_contains }) =>
        (!app_id || app_id === span.app) &&
        (!title_contains || span.title?.toLowerCase().includes(title_contains.toLowerCase())),
    );
    return { ...span, ignored: rule?.action === 'ignore', category: rule?.category_id ?? null };
  });
  const counted = windows
    .filter(({ ignored }) => !ignored)
    .flatMap((span) => outside(span, logged));
  return { logged, windows, counted };
}

/** The parts of a span that aren't covered by entries, which must be sorted by start. */
function outside<T extends Stretch>(span: T, entries: Stretch[]): T[] {
  const left: T[] = [];
  let { from } = span;
  for (const entry of entries) {
    // Skips an entry that ends before the remaining part begins or starts after the span.
    if (entry.to <= from || entry.from >= span.to) continue;
    // With use from 09:00 to 10:00 and an entry from 09:15 to 09:45, this keeps 09:00 to 09:15,
    // and the return adds 09:45 to 10:00.
    if (entry.from > from) left.push({ ...span, from, to: entry.from });
    from = entry.to;
  }
  // Nothing is left over if the last entry reaches the end of the span.
  return from < span.to ? [...left, { ...span, from }] : left;
}

/**
 * Use may be recorded for an app without a record, which then has neither name nor icon.
 */
function appOf(tracker: Tracker, id: string) {
  const app = tracker.apps.get(id);
  return { app_id: id, app_name: app?.name ?? null, app_icon: app?.icon?.version ?? null };
}

const instants = ({ from, to }: Stretch) => ({
  started_at: new Date(from).toISOString(),
  ended_at: new Date(to).toISOString(),
});
const add = (sums: Map<string, number>, key: string, ms: number) =>
  sums.set(key, (sums.get(key) ?? 0) + ms);
const mostFirst = (a: { seconds: number }, b: { seconds: number }) => b.seconds - a.seconds;
const ranked = (sums: Map<string, number>) =>
  [...sums].map(([key, ms]) => ({ key, seconds: Math.round(ms / 1000) })).sort(mostFirst);
const sum = (all: { seconds: number }[]) => all.reduce((total, { seconds }) => total + seconds, 0);
