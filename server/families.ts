import type { Family } from './family.ts';
import { iam } from './iam.ts';

/** Every family of the interface, one file each. */
export const families: readonly Family[] = [iam];
