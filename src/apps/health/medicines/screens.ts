export { MedicinesPage } from './list/MedicinesPage.tsx';
export { MedicineSheet } from './MedicineSheet.tsx';
export { MedicinePage } from './medicine/MedicinePage.tsx';
export { MedicineRemindersPage } from './reminders/MedicineRemindersPage.tsx';
export { MedicineCountPage } from './stock/MedicineCountPage.tsx';
