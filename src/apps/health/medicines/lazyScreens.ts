import { lazyScreens } from '#/ui/page/lazyScreen.tsx';
import { withLayout } from '../lazyScreens.ts';

export const screen = lazyScreens(() => withLayout(import('./screens.ts')));

/** Home leads to its text field. */
export const MedicineSheet = screen('MedicineSheet');
