/*
 * Fills a user's records with made-up training and weighings that end yesterday. It goes through
 * the same classes as the routes, so the records get the same ids, defaults and checks. The order
 * matters: own exercises come first, then the routines that name them, then the plan that refers
 * to the routines, and last the workouts that carry the routine ids. Targets and weights are
 * computed from the number of days or fortnights ago, which gives a steady trend.
 */
import type { RoutineFields, TargetFields } from '#/apps/exercise/records.ts';
import { weekdayFromMonday } from '../days.ts';
import { found, type Sample } from '../family.ts';
import { sampleDays, seededRandom } from '../sampling.ts';
import { Body } from './body.ts';
import { Library } from './library.ts';
import { Plan } from './plan.ts';
import { Workouts } from './workouts.ts';

/** Ten weeks with three workouts each, and a few kilos less at the end. */
export const writeSampleExercise: Sample = (services, userId) => {
  writeTraining(services, userId);
  writeWeights(services, userId);
};

/**
 * The given values are spread last, so they replace the nulls and may also change the rest of 90
 * seconds.
 */
export const sampleTarget = (
  exercise_id: string,
  target_sets: number,
  given: Partial<TargetFields>,
): TargetFields => ({
  exercise_id,
  target_sets,
  target_reps: null,
  target_weight_kg: null,
  target_duration_seconds: null,
  target_distance_m: null,
  rest_seconds: 90,
  notes: null,
  ...given,
});

const writeTraining: Sample = (services, userId) => {
  const library = new Library(services, userId);
  const workouts = new Workouts(services, userId);
  const plan = new Plan(services, userId);
  const { day, at } = sampleDays(services);
  const random = seededRandom('training');

  library.addExercise({
    name: 'Harbour steps',
    category: 'cardio',
    measurement: 'duration',
    muscle_groups: ['quads', 'calves'],
    notes: 'The long flight behind the ferry stop. Run up, walk down.',
  });
  library.addExercise({
    name: 'Box carry',
    category: 'strength',
    measurement: 'reps_weight',
    muscle_groups: ['back', 'forearms'],
    notes: 'Practice for the move: one length of the hall is one rep.',
  });

  // Read after the two exercises above were added, since the routines find both by name in this
  // list. A name that is missing stops the sample at once, with that name in the error.
  const exercises = library.search();
  const target = (name: string, sets: number, given: Partial<TargetFields>) =>
    sampleTarget(
      found(
        exercises.find((one) => one.name === name),
        name,
      ).uuid,
      sets,
      given,
    );
  // Three sets each. With the fortnights below, a bench press that is 60 kg now was 60 - 2.5 * 4 =
  // 50 kg four fortnights ago.
  const lift = (name: string, reps: number, kg: number) =>
    target(name, 3, { target_reps: reps, target_weight_kg: kg });

  /** The routines as they were this many fortnights ago. */
  const week = (ago: number): (RoutineFields & { weekday: number; time: string })[] => [
    {
      weekday: 0,
      time: '18:00',
      name: 'Upper body',
      description: 'Press and pull, about fifty minutes.',
      exercises: [
        lift('Bench press', 8, 60 - 2.5 * ago),
        lift('Barbell row', 10, 50 - 2.5 * ago),
        lift('Overhead press', 8, 35 - ago),
        target('Pull-up', 3, { target_reps: 8 - ago }),
      ],
    },
    {
      weekday: 2,
      time: '18:30',
      name: 'Legs and core',
      description: null,
      exercises: [
        lift('Back squat', 6, 80 - 5 * ago),
        lift('Romanian deadlift', 8, 70 - 2.5 * ago),
        lift('Box carry', 6, 24 - 2 * ago),
        target('Plank', 2, { target_duration_seconds: 90 - 10 * ago }),
      ],
    },
    {
      weekday: 5,
      time: '10:00',
      name: 'Along the quay',
      description: 'An easy run, then the steps.',
      exercises: [
        target('Running', 1, {
          target_distance_m: 6000 - 500 * ago,
          target_duration_seconds: 2040 - 140 * ago,
        }),
        target('Harbour steps', 2, { target_duration_seconds: 180 - 15 * ago }),
      ],
    },
  ];

  // The routines are saved with the present targets. Weekday and time are split off because they
  // belong to the session, not to the routine.
  const sessions = week(0).map(({ weekday, time, ...routine }) => ({
    weekday,
    time_of_day: time,
    label: routine.name,
    routine_id: library.saveRoutine(routine).uuid,
  }));
  plan.replace(sessions);

  // Runs from the oldest day to yesterday, so today has no workout yet.
  for (let ago = 69; ago > 0; ago -= 1) {
    const session = sessions.find(({ weekday }) => weekday === weekdayFromMonday(day(ago)));
    // Day 69 falls in fortnight 4 and day 30 in fortnight 2, so the targets rise every 14 days.
    const then = week(Math.floor(ago / 14)).find(({ weekday }) => weekday === session?.weekday);
    // Days without a session are passed over, and about one workout in ten is left out for a
    // natural look. The last seven days are exempt, so the sessions planned for them are all done.
    if (!session || !then || (ago > 7 && random.chance(0.1))) continue;
    const started_at = at(ago, then.time);
    // The old targets are combined with the id of the present routine, so that the plan can match
    // the workout to its session. The end lies 42 to 58 minutes after the start.
    workouts.addCompleted(
      { ...then, uuid: session.routine_id },
      {
        started_at,
        ended_at: new Date(Date.parse(started_at) + random.between(42, 58) * 60_000).toISOString(),
        perceived_effort: random.between(6, 8),
      },
    );
  }

  const reminder = { timezone: services.zone, enabled: true };
  // The bits 0 and 2 are the weekdays of the two evening sessions, which begin at 18:00 and 18:30;
  // the run on weekday 5 gets no reminder.
  plan.addReminder({
    ...reminder,
    kind: 'workout',
    label: 'Pack the gym bag',
    time_of_day: '17:30',
    weekdays: 0b101,
  });
  // 127 has the lowest seven bits set, one for each day of the week.
  plan.addReminder({
    ...reminder,
    kind: 'meal',
    label: 'A proper lunch',
    time_of_day: '12:30',
    weekdays: 127,
  });
};

const writeWeights: Sample = (services, userId) => {
  const body = new Body(services, userId);
  const { day, at } = sampleDays(services);
  const random = seededRandom('weights');
  // Every third day from 70 down to 1, which makes 24 weighings.
  for (let ago = 70; ago > 0; ago -= 3) {
    // Steps of three meet a multiple of seven on days 70, 49, 28 and 7, so four weighings also
    // have body fat and waist.
    const isThorough = ago % 7 === 0;
    // Computed in tenths of a kilo and then divided: day 70 gives 762 + 28 = 790, so 79 kg, and
    // day 1 about 76.2 kg, each give or take 0.2.
    body.measure({
      weight_kg: Math.round(762 + ago * 0.4 + random.between(-2, 2)) / 10,
      measured_at: at(ago, '07:40'),
      notes: ago === 70 ? 'First morning with the new scales.' : null,
      body_fat_pct: isThorough ? Math.round(200 + ago * 0.3) / 10 : null,
      waist_cm: isThorough ? Math.round(84 + ago / 20) : null,
      chest_cm: null,
      hips_cm: null,
    });
  }
  // The start agrees with the first weighing, before its random part. A negative number of days
  // ago lies ahead, so the target date is in 60 days.
  body.setGoal({
    start_weight_kg: 79,
    target_weight_kg: 74,
    start_date: day(70),
    target_date: day(-60),
  });
};
