import type { HealthArea } from '../area.ts';
import { byStart } from '../events.ts';
import { Measures } from './measures.ts';
import { nightsOf } from './nights.ts';
import { sleepRules, watchRoutes } from './routes.ts';
import { writeSampleReadings } from './sample.ts';
import { uploadedDates } from './uploads.ts';

/** Sleep, heart rate, steps and exercise, uploaded by a phone that reads them from a watch. */
export const watch: HealthArea = {
  routes: [watchRoutes],
  events: { sleep: sleepRules },
  day(health) {
    const measures = new Measures(health);
    const sleepOf = nightsOf(health);
    return (day) => {
      const { night, segments } = sleepOf(day);
      // Sleep that ended before midnight may not be a nap, but part of the next day's night.
      const events = [...day.events.filter(({ type }) => type !== 'sleep'), ...segments];
      return {
        events: events.sort(byStart),
        measures: measures.ofDay(day.date),
        totals: { sleep: night },
      };
    };
  },
  trends(health) {
    const measures = new Measures(health);
    const sleepOf = nightsOf(health);
    return {
      firstDay: uploadedDates(health)[0],
      day(day) {
        const { night, naps } = sleepOf(day);
        const { exercise_sessions: _, ...figures } = measures.figures(day.date) ?? {};
        return {
          ...figures,
          sleep: night && { ...timesOf(night), asleep_minutes: night.asleep_minutes },
          naps: naps.map(timesOf),
        };
      },
    };
  },
  samples: { 'health-watch': writeSampleReadings },
};

const timesOf = ({ started_at, ended_at }: { started_at: string; ended_at: string }) => ({
  started_at,
  ended_at,
});
