/*
 * Fills an account with sample feelings: first the definitions and one reminder, then moments,
 * stretches, overall answers and appetite readings for the days of the sample calendar. The
 * definitions have to come first, because `addMoment` and `addReading` refuse unknown uuids.
 * Values follow the calendar's mean energy for the day, varied by a seeded random generator.
 * Stretches are saved directly in the store, since `addStretch` only accepts today and yesterday.
 */
import { randomUUID } from 'node:crypto';
import type { FeelingLevel } from '#/apps/health/feelings/records.ts';
import { seededRandom } from '../../sampling.ts';
import type { Health } from '../area.ts';
import { later, type SampleCalendar, type SampleDay } from '../sampleCalendar.ts';
import { addMoment, addReading } from './moments.ts';
import { changeReminders, saveLevel } from './reminders.ts';
import { storedFeelings, storedOveralls, storedStretches, storedTags } from './stored.ts';

/**
 * Name, icon, colour and whether it is pleasant. The position in the list becomes the `order`.
 */
const feelings = [
  ['Happy', 'smile', 3, true],
  ['Calm', 'leaf', 2, true],
  ['Excited', 'sparkles', 1, true],
  ['Grateful', 'heart', 4, true],
  ['Tired', 'moon', 0, false],
  ['Anxious', 'wind', 5, false],
  ['Sad', 'cloud-rain', 6, false],
  ['Irritated', 'flame', 7, false],
] as const;

const tags = [
  ['Sleep', 'bed'],
  ['Job search', 'briefcase'],
  ['The move', 'package'],
  ['Friends', 'users'],
  ['Outdoors', 'trees'],
  ['Money', 'wallet'],
] as const;

/**
 * The names are literal types from the lists above, so a misspelt one doesn't compile. At run
 * time, `idOf` would give it a new uuid that belongs to no definition.
 */
type Story = [feeling: (typeof feelings)[number][0], tag: (typeof tags)[number][0], note: string];

const shortNight: Story = ['Tired', 'Sleep', 'Awake until two again'];
const good: Story[] = [
  ['Calm', 'Outdoors', 'Walked along the quay'],
  ['Happy', 'Friends', 'Long lunch, no phones'],
  ['Excited', 'The move', 'Measured the balcony'],
  ['Grateful', 'Friends', 'Two people offered to carry boxes'],
  ['Excited', 'Job search', 'They want a second talk'],
];
const hard: Story[] = [
  ['Anxious', 'Job search', 'Still no answer'],
  ['Irritated', 'The move', 'Nobody has a van that weekend'],
  ['Anxious', 'Money', 'The deposit is due'],
  ['Sad', 'The move', 'Packed the kitchen'],
];

/** The difference between energy and its daily mean, every two hours from 08:00. */
const dayShape = [-4, 10, 12, -6, -2, 6, -4, -16];

export function writeSampleFeelings(health: Health, calendar: SampleCalendar): void {
  const { energy, stress, appetite, idOf } = writeDefinitions(health);
  // The only reminder that is on in the sample: the levels are written with a null
  // `reminder_time`.
  changeReminders(health, { day_overall: { enabled: true, time: '21:30' } });

  function writeDay({ date, daysAgo, night, energy: mean }: SampleDay): void {
    // The generator hands out its values in sequence, so adding or moving a call to `between`,
    // `chance` or `pick` changes the later values of that day.
    const { between, chance, pick } = seededRandom(`feelings ${daysAgo}`);
    // Leaves some older days empty, but not the most recent ones or those with a short night.
    if (daysAgo > 3 && !night.short && chance(0.14)) return;
    // Stress runs against energy. With a mean of 60, the second entry has 60 + 10 = 70 energy and
    // 88 - 60 - 5 = 23 stress, before the random part. Stress is kept at 5 or above.
    const hours = dayShape.map((above, index) => ({
      at: later(calendar.at(daysAgo, '08:00'), index * 120 + between(0, 6) * 5),
      energy: mean + above + between(-4, 4),
      stress: Math.max(5, 88 - mean - Math.round(above / 2) + between(-8, 8)),
    }));

    for (const [index, hour] of hours.entries()) {
      // The first hour of a day is always chosen, others by chance, more often in the last three
      // days. The sum makes today's second hour certain too, as 0 + 1 is 1.
      const isPressed = index === 0 || chance(daysAgo <= 2 ? 0.5 : 0.16) || daysAgo + index === 1;
      if (!isPressed || !calendar.isPast(hour.at)) continue;
      // With a mean of 50, the last hour has about 88 - 50 + 8 = 46 stress and gets a hard story;
      // the second has about 33 and gets a good one.
      const [feeling, tag, note] =
        night.short && index === 0 ? shortNight : pick(hour.stress > 38 ? hard : good);
      // Today's moments are all pressed. Those that were told or added later get no level values
      // below.
      const arrived = daysAgo > 0 && chance(0.25) ? pick(['told', 'later']) : 'pressed';
      const level_values = [
        { level_uuid: energy, value: hour.energy },
        { level_uuid: stress, value: hour.stress },
      ];
      const draft = {
        feeling_uuid: idOf(feeling),
        at: hour.at,
        tag_uuids: index === 0 || chance(0.7) ? [idOf(tag)] : [],
        note: chance(0.4) ? note : null,
        level_values: arrived === 'pressed' ? level_values : [],
      };
      addMoment(health, draft, arrived);
    }

    // Yesterday is left for the user to complete.
    if (daysAgo < 2) return;
    // The day before yesterday is always drawn, so the sample doesn't depend on chance for a
    // recent one.
    if (daysAgo === 2 || chance(0.35)) {
      for (const name of ['energy', 'stress'] as const) {
        const uuid = randomUUID();
        const points = hours.map((hour) => ({ at: hour.at, value: hour[name] }));
        // The same name selects both the values of the hours and the uuid of the level.
        const level_uuid = { energy, stress }[name];
        storedStretches(health).save(uuid, { uuid, date, level_uuid, points, arrived: 'drawn' });
      }
    }
    if (daysAgo === 2 || chance(0.7)) {
      const note = night.short ? 'Dragged myself through it' : null;
      storedOveralls(health).save(date, { date, value: mean + between(-8, 12), note });
      const value = between(40, 80);
      addReading(health, { level_uuid: appetite, value }, calendar.at(daysAgo, '21:35'));
    }
  }

  for (const day of calendar.days) writeDay(day);
}

function writeDefinitions(health: Health) {
  const ids = new Map<string, string>();
  // Creates a uuid the first time a name is used and returns the same one afterwards, so stories
  // can refer to definitions by name. Feelings, tags and levels share the map: a name used for two
  // of them would give both the same uuid.
  const idOf = (name: string) => {
    const uuid = ids.get(name) ?? randomUUID();
    ids.set(name, uuid);
    return uuid;
  };
  const common = (name: string, icon: string) => ({
    uuid: idOf(name),
    icon: `icon:${icon}`,
    archived: false,
  });
  for (const [order, [name, icon, colour, pleasant]] of feelings.entries()) {
    const feeling = { ...common(name, icon), name, colour, pleasant, order };
    storedFeelings(health).save(feeling.uuid, feeling);
  }
  for (const [label, icon] of tags) {
    storedTags(health).save(idOf(label), { ...common(label, icon), label });
  }
  type Scale = Pick<FeelingLevel, 'colour' | 'order' | 'low_word' | 'high_word'>;
  // `own` is spread last, so a level can replace the defaults, as Stress does with `high_is_good`
  // and Appetite with `rhythm`.
  const level = (name: string, icon: string, own: Scale & Partial<FeelingLevel>) =>
    saveLevel(health, {
      ...common(name, icon),
      name,
      rhythm: 'through_day',
      high_is_good: true,
      reminder_time: null,
      ...own,
    }).uuid;
  return {
    idOf,
    energy: level('Energy', 'zap', { colour: 1, order: 0, low_word: 'Drained', high_word: 'Full' }),
    stress: level('Stress', 'activity', {
      colour: 6,
      order: 1,
      low_word: 'At ease',
      high_word: 'Tense',
      high_is_good: false,
    }),
    appetite: level('Appetite', 'utensils', {
      colour: 2,
      order: 2,
      low_word: 'None',
      high_word: 'Hearty',
      rhythm: 'once_a_day',
    }),
  };
}
