export { FeelingsPhoneSync } from './FeelingsPhoneSync.ts';
export { FeelingsRemindersSwitch } from './FeelingsRemindersSwitch.tsx';
