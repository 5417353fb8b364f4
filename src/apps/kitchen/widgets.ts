export { MealsAndMacrosWidget } from './meals/MealsAndMacrosWidget.tsx';
