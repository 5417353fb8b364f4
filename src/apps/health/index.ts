/*
 * Assembles the Health app from its areas. Entries, routes, widgets and shell pieces are joined in
 * the order of `healthAreas`, and an area without one of them adds nothing. The routes all become
 * children of one route without a path, whose element is the shared layout.
 */
import { createElement } from 'react';
import type { App } from '#/ui/app/app.ts';
import { healthAreas } from './areas.ts';
import { HealthTypeIcon } from './HealthTypeIcon.tsx';
import { healthTypes } from './healthTypes.ts';
import { HealthLayout } from './lazyScreens.ts';

/**
 * The first area with a sheet supplies it, and the layout receives it as a prop. The same rule,
 * first one wins, picks the profile section below.
 */
const MedicineSheet = healthAreas.find((area) => area.MedicineSheet)?.MedicineSheet;
const shellPieces = healthAreas.flatMap((area) => area.shell ?? []);

/** One app with several entries: its areas share a layout, a query key and the events. */
export const health: App = {
  entries: healthAreas.flatMap((area) => area.entries ?? []),
  routes: [
    {
      element: createElement(HealthLayout, { MedicineSheet }),
      children: healthAreas.flatMap((area) => area.routes ?? []),
    },
  ],
  widgets: healthAreas.flatMap((area) => area.widgets ?? []),
  // A function, so that the senders are loaded when it is called and not together with the app.
  senders: () => import('./senders.ts'),
  shell: {
    services: shellPieces.flatMap((pieces) => pieces.services ?? []),
    phoneSettings: shellPieces.flatMap((pieces) => pieces.phoneSettings ?? []),
    profileSection: shellPieces.find((pieces) => pieces.profileSection)?.profileSection,
    crumbIcons: Object.fromEntries(
      healthTypes.map((type) => [
        `health:${type}`,
        createElement(HealthTypeIcon, { type, size: 'sm', inline: true }),
      ]),
    ),
  },
};
