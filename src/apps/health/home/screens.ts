export { HealthSettingsSection } from '../settings/HealthSettingsSection.tsx';
export { TrendsPage } from '../trends/TrendsPage.tsx';
export { HealthHomePage } from './HealthHomePage.tsx';
