export { RunningTimerWidget } from './timer/RunningTimerWidget.tsx';
export { TopAppsWidget } from './usage/TopAppsWidget.tsx';
