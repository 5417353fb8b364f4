/*
 * Gives chat screens by export name, importing their module on demand.
 */
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';

export const screen = lazyScreens(() => import('./screens.ts'));
