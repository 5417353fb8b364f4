/*
 * Makes the body page reachable in Health under `health/body`.
 */
import type { HealthArea } from '../area.ts';
import { BodyPage } from '../lazyScreens.ts';

export const body: HealthArea = {
  routes: [{ path: 'health/body', Component: BodyPage }],
};
