export { HeartPage } from './heart/HeartPage.tsx';
export { SleepPage } from './sleep/SleepPage.tsx';
export { StepsPage } from './steps/StepsPage.tsx';
