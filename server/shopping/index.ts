import type { Family } from '../family.ts';
import { shoppingRoutes } from './routes.ts';
import { writeSampleShopping } from './sample.ts';

/** Things to buy, their options and purchases, the monthly amount and the user's preferences. */
export const shopping: Family = {
  routes: { 'wallet/shopping': [shoppingRoutes] },
  samples: { 'wallet/shopping': writeSampleShopping },
};
