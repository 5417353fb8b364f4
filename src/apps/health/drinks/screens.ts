export { CoffeePage } from './CoffeePage.tsx';
export { WaterHistoryPage } from './WaterHistoryPage.tsx';
export { WaterPage } from './WaterPage.tsx';
