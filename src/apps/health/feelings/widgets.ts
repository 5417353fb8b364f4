export { RightNowFeelingsWidget } from './moments/RightNowFeelingsWidget.tsx';
