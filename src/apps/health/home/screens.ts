export { HealthSettingsSection } from '../settings/HealthSettingsSection.tsx';
export { HealthHomePage } from './HealthHomePage.tsx';
