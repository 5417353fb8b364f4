/*
 * Describes the exercise app as one plain object: its navigation entry, routes, widgets, senders
 * and search. Most of the code behind it sits in dynamic imports, so importing this module doesn't
 * load the screens, the planned sessions widget or the search; the watch widget is a static
 * import. Section paths are absolute and route paths have no leading slash, so a renamed path has
 * to be changed in both places.
 */
import { Dumbbell } from 'lucide-react';
import { hasMedicineSheet } from '#/apps/health/shared/medicineSheet.ts';
import { WatchExerciseWidget } from '#/apps/health/shared/watch.ts';
import type { App } from '#/ui/app/app.ts';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';

const screen = lazyScreens(() => import('./screens.ts'));
const widget = lazyScreens(() => import('./widgets.ts'));

/**
 * RoutineEditorPage serves two routes, and only the edit one has a `routineId` parameter. That is
 * how a new routine differs from an existing one.
 */
export const exercise: App = {
  entries: [
    {
      id: 'exercise',
      label: 'Exercise',
      path: '/exercise',
      icon: Dumbbell,
      sections: [
        { id: 'today', label: 'Today', path: '/exercise', exact: true, also: ['/exercise/steps'] },
        { id: 'train', label: 'Train', path: '/exercise/workouts', also: ['/exercise/routines'] },
        { id: 'exercises', label: 'Exercises', path: '/exercise/exercises' },
        { id: 'plan', label: 'Plan', path: '/exercise/plan' },
      ],
      jumps: [{ id: 'steps', label: 'Steps', path: '/exercise/steps' }],
      headerTrail: { phoneBack: 'parent' },
      // Takes exactly one segment after `workouts`, with or without a trailing slash:
      // `/exercise/workouts/42` matches, while `/exercise/workouts` and
      // `/exercise/workouts/42/sets` don't. The steps page counts only while its query has a
      // medicine sheet.
      isFocused: (path, query) =>
        /^\/exercise\/workouts\/[^/]+\/?$/.test(path) ||
        (path === '/exercise/steps' && hasMedicineSheet(query)),
    },
  ],
  routes: [
    { path: 'exercise', Component: screen('ExerciseTodayPage') },
    { path: 'exercise/workouts', Component: screen('WorkoutsPage') },
    { path: 'exercise/workouts/:workoutId', Component: screen('WorkoutPage') },
    { path: 'exercise/routines', Component: screen('RoutinesPage') },
    { path: 'exercise/routines/new', Component: screen('RoutineEditorPage') },
    { path: 'exercise/routines/:routineId/edit', Component: screen('RoutineEditorPage') },
    { path: 'exercise/exercises', Component: screen('ExerciseLibraryPage') },
    { path: 'exercise/exercises/:exerciseId', Component: screen('ExercisePage') },
    { path: 'exercise/plan', Component: screen('ExercisePlanPage') },
  ],
  widgets: [
    {
      id: 'exercise/planned-sessions',
      app: 'exercise',
      name: 'Planned sessions',
      w: 6,
      h: 4,
      usualHeight: 136,
      height: 'list',
      actions: ['Start a workout'],
      Content: widget('PlannedSessionsWidget'),
    },
    {
      id: 'exercise/from-your-watch',
      app: 'exercise',
      name: 'Exercise from your watch',
      w: 6,
      h: 3,
      usualHeight: 136,
      height: false,
      actions: [],
      Content: WatchExerciseWidget,
    },
  ],
  // The same module as the one `screen` imports, so it is loaded once, whichever of them asks
  // first.
  senders: () => import('./screens.ts'),
  search: async () => (await import('./search.tsx')).exerciseSearch,
};
