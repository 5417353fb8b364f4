import { lazyScreens } from '#/ui/page/lazyScreen.tsx';

export const screen = lazyScreens(() => import('./screens.ts'));

/** Home leads to its text field. */
export const JournalPage = screen('JournalPage');
