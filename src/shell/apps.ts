import type { App } from '#/ui/app/app.ts';
import { createRegistry } from './registry.ts';

/** The apps under the shell. Adding one is its folder and one line here. */
export const apps: readonly App[] = [];

export const { appRegistry, appForPath, isAppFocused } = createRegistry(apps);
