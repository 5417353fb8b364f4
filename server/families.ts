import { account } from './account.ts';
import { adminProviders } from './adminProviders.ts';
import { adminUsage } from './adminUsage.ts';
import { adminUsers } from './adminUsers.ts';
import { chatFiles } from './chatFiles.ts';
import { customIcons } from './customIcons.ts';
import { dashboards } from './dashboards.ts';
import { emailAddress } from './emailAddress.ts';
import type { Family } from './family.ts';
import { signIn } from './signIn.ts';
import { wallet } from './wallet.ts';

/** Every family of the interface, one file each. */
export const families: readonly Family[] = [
  signIn,
  account,
  emailAddress,
  customIcons,
  dashboards,
  wallet,
  chatFiles,
  adminProviders,
  adminUsage,
  adminUsers,
];
