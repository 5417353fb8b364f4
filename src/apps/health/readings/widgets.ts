export { HeartRateWidget } from './heart/HeartRateWidget.tsx';
export { LastNightWidget } from './sleep/LastNightWidget.tsx';
export { WatchExerciseWidget } from './steps/WatchExerciseWidget.tsx';
