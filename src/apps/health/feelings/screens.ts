export { FeelingCheckInPage } from './checkIn/FeelingCheckInPage.tsx';
export { FeelingsPage } from './day/FeelingsPage.tsx';
export { DrawDayPage } from './drawing/DrawDayPage.tsx';
export { MoveLevelPage } from './levels/MoveLevelPage.tsx';
export { FeelingWhyPage } from './moments/FeelingWhyPage.tsx';
export { FeelingsSetupPage } from './setup/FeelingsSetupPage.tsx';
