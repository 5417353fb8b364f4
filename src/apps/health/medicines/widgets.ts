export { ScheduledDosesContent } from './doses/ScheduledDosesWidget.tsx';
