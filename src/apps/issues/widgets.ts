export { ComingUpWidget } from './calendar/ComingUpWidget.tsx';
