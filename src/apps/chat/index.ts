import type { App } from '#/ui/app/app.ts';

export const chat: App = {
  entries: [],
  routes: [],
};
