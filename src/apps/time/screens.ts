export { TimeDayPage } from './day/TimeDayPage.tsx';
export { RecordingCheckPage } from './recording/RecordingCheckPage.tsx';
export { TimeRulesPage } from './rules/TimeRulesPage.tsx';
export { TimeSettingsPage } from './settings/TimeSettingsPage.tsx';
export { TimeWeekPage } from './week/TimeWeekPage.tsx';
