export { CoffeeWidget, WaterWidget } from './DrinkTrackerWidget.tsx';
