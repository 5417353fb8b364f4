export { HeartRateWidget } from './heart/HeartRateWidget.tsx';
export { WatchExerciseWidget } from './steps/WatchExerciseWidget.tsx';
