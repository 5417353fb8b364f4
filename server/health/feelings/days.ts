/*
 * Computes what a day's feelings look like and how levels develop over many days. For a single
 * day, moments and readings come from its events, while drawn lines are found by their date; each
 * level that runs through the day then gets a picture of lines, dots and joins. Trends start from
 * the same records but reduce them to one number per level and day.
 */
import {
  type FeelingDay,
  type FeelingLevel,
  type FeelingMoment,
  type LevelLine,
  type LevelPicture,
  type LevelPoint,
  offered,
  throughDayLevels,
} from '#/apps/health/feelings/records.ts';
import { eventsOfType, type LevelReading, type MomentEvent } from '#/apps/health/records.ts';
import { boundsOfDay, instantAt } from '../../days.ts';
import { found } from '../../family.ts';
import type { Health, TrendsShare } from '../area.ts';
import { livedDays } from '../livedDays.ts';
import { setupOf, storedFeelings, storedOveralls, storedStretches, storedTags } from './stored.ts';
import { isOpen } from './stretches.ts';

/**
 * In milliseconds, and exclusive: a gap of 2:59 hours is joined, one of exactly 3:00 is not.
 */
const longestJoin = 3 * 3_600_000;

export function feelingDay(health: Health, date: string): FeelingDay {
  const events = livedDays(health, date, date).flatMap((day) => day.events);
  const readings = eventsOfType(events, 'level');
  const stretches = storedStretches(health)
    .list()
    .filter((stretch) => stretch.date === date);
  const { levels } = setupOf(health);

  const moments = eventsOfType(events, 'moment').map((event) => listed(health, event, readings));
  const pictures = throughDayLevels(levels).map((level) =>
    pictureOf(
      level,
      readingsOf(level, readings),
      stretches.filter(({ level_uuid }) => level_uuid === level.uuid),
    ),
  );
  const overall = storedOveralls(health).get(date);
  // The window starts at 07:00 or at the earliest record before it: a moment at 05:30 moves it to
  // 05:30, one at 09:00 changes nothing. Sorting as text works because the instants are all in
  // UTC.
  const [start = ''] = [
    instantAt(date, '07:00', health.zone),
    ...moments.map(({ at }) => at),
    ...pictures.flatMap(({ dots, lines }) => [
      ...dots.map((dot) => dot.started_at),
      ...lines.map(startOf),
    ]),
  ].sort();
  const count = (arrived: string) => moments.filter((moment) => moment.arrived === arrived).length;
  // A day with just an overall value counts as kept too. Any drawn line takes precedence over this
  // below.
  const isKept = moments.length > 0 || readings.length > 0 || overall !== undefined;

  return {
    date,
    open: isOpen(health, date),
    state: stretches.length > 0 ? 'drawn' : isKept ? 'kept' : 'unknown',
    window: { start, end: boundsOfDay(date, health.zone).end },
    moments,
    levels: pictures,
    counts: { pressed: count('pressed'), told: count('told'), later: count('later') },
    overall: overall ? { value: overall.value, note: overall.note } : null,
    once_a_day: offered(levels)
      .filter((level) => level.rhythm === 'once_a_day')
      .map((level) => ({
        level,
        value: readingsOf(level, readings).at(-1)?.details.value ?? null,
      })),
  };
}

/** A level's value for a day: the mean of the drawn lines, or else of the readings. */
export function feelingsTrends(health: Health): TrendsShare {
  const { levels } = setupOf(health);
  const stretches = storedStretches(health).list();
  const drawn = new Map<string, LevelLine[]>();
  // Grouped once for all days. A level can have several lines on one date, so each key holds a
  // list.
  for (const stretch of stretches) {
    const key = `${stretch.date} ${stretch.level_uuid}`;
    drawn.set(key, [...(drawn.get(key) ?? []), stretch]);
  }
  return {
    lists: {
      levels: levels.map(({ uuid, name, archived, colour }) => ({ uuid, name, archived, colour })),
    },
    firstDay: stretches.map(({ date }) => date).sort()[0],
    day({ date, events }) {
      const readings = eventsOfType(events, 'level');
      const values: Record<string, number> = {};
      for (const level of levels) {
        const read = readingsOf(level, readings).map(({ details }) => details.value);
        const lines = drawn.get(`${date} ${level.uuid}`);
        // Readings of 40 and then 60 give 50 for a level that runs through the day, but 60 for one
        // that is asked once a day.
        const counted = level.rhythm === 'once_a_day' ? read.slice(-1) : read;
        // Lines replace the readings completely instead of being averaged with them. A level with
        // neither gets no entry, since zero is a valid value.
        if (lines) values[level.uuid] = Math.round(meanOfLines(lines));
        else if (read.length > 0) values[level.uuid] = Math.round(sum(counted) / counted.length);
      }
      return { levels: values };
    },
  };
}

function listed(health: Health, event: MomentEvent, readings: LevelReading[]): FeelingMoment {
  const { feeling_uuid, tag_uuids, note, arrived } = event.details;
  // A missing feeling fails the whole day with 404, whereas a missing tag is just left out of the
  // list.
  const { uuid, name, icon, colour } = found(storedFeelings(health).get(feeling_uuid), 'Feeling');
  return {
    uuid: event.uuid,
    at: event.started_at,
    arrived,
    feeling: { uuid, name, icon, colour },
    tags: tag_uuids
      .flatMap((tag) => storedTags(health).get(tag) ?? [])
      .map((tag) => ({ uuid: tag.uuid, label: tag.label })),
    note,
    level_points: readings.filter(({ details }) => details.moment_uuid === event.uuid),
  };
}

function pictureOf(level: FeelingLevel, dots: LevelReading[], drawn: LevelLine[]): LevelPicture {
  const lines = drawn.map(({ uuid, points, arrived }) => ({ uuid, points, arrived })).sort(byStart);
  // A reading within a line, ends included, can't be the end of a join, but it stays in `dots`.
  // The others become lines of one point, so that both kinds can be sorted and joined alike.
  const loneDots = dots
    .filter(({ started_at: at }) => !lines.some((line) => startOf(line) <= at && at <= endOf(line)))
    .map(({ started_at, details }) => ({ points: [{ at: started_at, value: details.value }] }));
  const joins: LevelPoint[][] = [];
  let from: LevelPoint | undefined;
  for (const { points } of [...lines, ...loneDots].sort(byStart)) {
    const [to] = points;
    // Joins the end of one piece to the start of the next, if that is later and near enough. After
    // a line until 10:00, a dot at 12:59 is joined, but a dot at 15:59 is exactly three hours
    // further and is not.
    if (from && to && from.at < to.at && lengthOf(from, to) < longestJoin) joins.push([from, to]);
    from = points.at(-1);
  }
  return { level, dots, lines, joins };
}

/**
 * Weighs each segment by its duration, so that many points close together don't count more. One
 * hour around 50 and three hours around 70 give (50 + 210) / 4 = 65. The lines need a total length
 * above zero, or the division has no usable result.
 */
function meanOfLines(lines: LevelLine[]): number {
  const segments = lines.flatMap(({ points }) =>
    points.slice(1).map((to, index) => {
      // `slice(1)` shifts the index by one, so this is the point just before `to`.
      const from = points[index] ?? to;
      return { length: lengthOf(from, to), value: (from.value + to.value) / 2 };
    }),
  );
  const area = sum(segments.map(({ length, value }) => length * value));
  return area / sum(segments.map(({ length }) => length));
}

type Drawn = Pick<LevelLine, 'points'>;

const startOf = ({ points }: Drawn) => points[0]?.at ?? '';
const endOf = ({ points }: Drawn) => points.at(-1)?.at ?? '';
const byStart = (one: Drawn, other: Drawn) => Date.parse(startOf(one)) - Date.parse(startOf(other));
const lengthOf = (from: LevelPoint, to: LevelPoint) => Date.parse(to.at) - Date.parse(from.at);
const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0);
const readingsOf = (level: FeelingLevel, readings: LevelReading[]) =>
  readings.filter(({ details }) => details.level_uuid === level.uuid);
