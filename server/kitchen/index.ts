import type { Family } from '../family.ts';
import {
  catalogRoutes,
  mealRoutes,
  recipeRoutes,
  scanRoutes,
  stockRoutes,
  tripRoutes,
} from './routes.ts';
import { writeSampleKitchen } from './sample.ts';

/** The catalogue, stock, recipes, shopping lists and meals. */
export const kitchen: Family = {
  routes: {
    grocery: [catalogRoutes, stockRoutes, recipeRoutes, tripRoutes, mealRoutes, scanRoutes],
  },
  samples: { kitchen: writeSampleKitchen },
};
