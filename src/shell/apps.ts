import { wallet } from '#/apps/wallet/index.ts';
import type { App } from '#/ui/app/app.ts';

/** The apps under the shell. Adding one is its folder and one line here. */
export const builtInApps: readonly App[] = [wallet];
