import type { Family } from '../family.ts';
import { accountRoutes, photoRoutes } from './account.ts';
import { approvalRoutes } from './approval.ts';
import { customIconRoutes, iconPictureRoutes } from './customIcons.ts';
import { emailLinkRoutes, emailRoutes } from './emailAddress.ts';
import { writeSampleDevicesAndUsers } from './sample.ts';
import { deviceRoutes, signInRoutes } from './signIn.ts';

/** User accounts, signing in, and each user's own settings. */
export const iam: Family = {
  routes: {
    iam: [deviceRoutes, accountRoutes, emailRoutes, approvalRoutes],
    'iam/user': [customIconRoutes],
  },
  publicRoutes: {
    iam: [signInRoutes, photoRoutes, emailLinkRoutes],
    'iam/user': [iconPictureRoutes],
  },
  samples: { iam: writeSampleDevicesAndUsers },
};
