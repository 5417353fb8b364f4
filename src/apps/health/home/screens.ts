export { HealthHomePage } from './HealthHomePage.tsx';
