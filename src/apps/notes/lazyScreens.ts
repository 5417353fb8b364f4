import { lazyScreens } from '#/ui/page/lazyScreen.tsx';

export const screen = lazyScreens(() => import('./screens.ts'));

/** Home opens new pages too. */
export const NoteRoute = screen('NoteRoute');
