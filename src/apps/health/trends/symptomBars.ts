/*
 * Lays out the bars of one symptom in px. The totals of all buckets come first, because they set
 * the scale that every bar shares; then each bucket stacks its bars upwards from the bottom of the
 * row. Only a bar for a single episode gets a link and a label.
 */
import { formatMinutes, toIsoDate } from '#/ui/dates/dates.ts';
import { episodePath } from '../symptoms/paths.ts';
import { episodeMinutes, startedEpisodesOf, symptomBucketMinutes } from './buckets.ts';
import { type Bar, barAt, type Plot } from './plot.ts';

export interface SymptomBar {
  key: string;
  rect: Bar;
  /** Only if the bar is a single episode. */
  link?: { to: string; label: string };
}

/** One bar per week, or one for each episode of a day, stacked. The scale covers at least twelve hours. */
export function symptomBars(
  plot: Plot,
  height: number,
  symptom: string,
  now: number,
): SymptomBar[] {
  const { buckets, weekly } = plot;
  const totals = buckets.map((bucket) => symptomBucketMinutes(bucket, symptom, weekly, now));
  const top = Math.max(720, ...totals);
  return buckets.flatMap(({ date, days }, index): SymptomBar[] => {
    let ground = height - 2;
    // Each call raises `ground` for the next one, so it must be called once per bar, from the
    // bottom up.
    const stack = (minutes: number) => {
      const bottom = ground;
      // At a height of 40 and a scale of 720 minutes, an hour is 3 high; half an hour would be 1.5
      // and is raised to 3.
      ground -= Math.max(3, ((height - 4) * minutes) / top);
      return barAt(plot, index, ground, bottom);
    };
    const total = totals[index] ?? 0;
    if (weekly) return total > 0 ? [{ key: date, rect: stack(total) }] : [];
    return startedEpisodesOf(days, symptom).map((episode) => {
      const minutes = episodeMinutes(episode, now);
      const groups = episode.grouped_labels
        .filter(({ labels }) => labels.length > 0)
        .map(({ name, labels }) => `${name}: ${labels.join(', ')}`);
      const label = [
        `Open episode from ${toIsoDate(episode.started_at)}`,
        formatMinutes(minutes),
        ...groups,
      ].join(', ');
      return {
        key: episode.uuid,
        rect: stack(minutes),
        link: { to: episodePath({ uuid: symptom }, episode), label },
      };
    });
  });
}
