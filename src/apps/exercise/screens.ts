export { ExerciseLibraryPage } from './library/ExerciseLibraryPage.tsx';
export { ExercisePage } from './library/ExercisePage.tsx';
export { ExercisePlanPage } from './plan/ExercisePlanPage.tsx';
export { RoutineEditorPage } from './routines/RoutineEditorPage.tsx';
export { RoutinesPage } from './routines/RoutinesPage.tsx';
export { ExerciseTodayPage } from './today/ExerciseTodayPage.tsx';
export { WorkoutPage } from './workouts/WorkoutPage.tsx';
export { WorkoutsPage } from './workouts/WorkoutsPage.tsx';
