export { ShoppingMonthWidget } from './month/ShoppingMonthWidget.tsx';
