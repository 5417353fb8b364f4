import type { Family } from '../family.ts';
import { bodyRoutes, libraryRoutes, planRoutes, workoutRoutes } from './routes.ts';
import { writeSampleExercise } from './sample.ts';

/** Exercises, routines, workouts and the weekly plan, and the body weight shown in Health. */
export const exercise: Family = {
  routes: { fitness: [libraryRoutes, workoutRoutes, planRoutes, bodyRoutes] },
  samples: { exercise: writeSampleExercise },
};
