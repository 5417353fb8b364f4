export { PlannedSessionsWidget } from './today/PlannedSessionsWidget.tsx';
