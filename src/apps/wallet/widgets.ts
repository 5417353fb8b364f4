export { BalanceWidget } from './BalanceWidget.tsx';
