export { AppointmentRemindersSwitch } from './AppointmentRemindersSwitch.tsx';
export { AppointmentRemindersSync } from './AppointmentRemindersSync.ts';
