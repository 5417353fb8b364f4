import type { Family } from '../family.ts';
import { walletRoutes } from './routes.ts';
import { writeSampleWallet } from './sample.ts';

/** Accounts, savings goals, and the transactions between them. */
export const wallet: Family = {
  routes: { wallet: [walletRoutes] },
  samples: { wallet: writeSampleWallet },
};
