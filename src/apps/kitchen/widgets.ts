export { MealsAndMacrosWidget } from './meals/MealsAndMacrosWidget.tsx';
export { ExpiringSoonWidget } from './today/ExpiringSoonWidget.tsx';
export { ReadyToCookWidget } from './today/ReadyToCookWidget.tsx';
export { ShoppingTripsWidget } from './today/ShoppingTripsWidget.tsx';
