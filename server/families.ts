import { account } from './account.ts';
import { adminProviders } from './adminProviders.ts';
import { adminUsage } from './adminUsage.ts';
import { chatFiles } from './chatFiles.ts';
import { customIcons } from './customIcons.ts';
import { dashboards } from './dashboards.ts';
import type { Family } from './family.ts';
import { iam } from './iam.ts';
import { wallet } from './wallet.ts';

/** Every family of the interface, one file each. */
export const families: readonly Family[] = [
  iam,
  account,
  customIcons,
  dashboards,
  wallet,
  chatFiles,
  adminProviders,
  adminUsage,
];
