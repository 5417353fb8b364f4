import { admin } from './admin/index.ts';
import { chat } from './chat/index.ts';
import { exercise } from './exercise/index.ts';
import type { Family } from './family.ts';
import { health } from './health/index.ts';
import { home } from './home/index.ts';
import { iam } from './iam/index.ts';
import { issues } from './issues/index.ts';
import { jobs } from './jobs/index.ts';
import { journal } from './journal/index.ts';
import { kitchen } from './kitchen/index.ts';
import { notes } from './notes/index.ts';
import { shopping } from './shopping/index.ts';
import { time } from './time/index.ts';
import { wallet } from './wallet/index.ts';
import { watch } from './watch/index.ts';

export const families: readonly Family[] = [
  // One per line. Samples are written in this order, so a family comes after those that it uses.
  iam,
  admin,
  wallet,
  time,
  watch,
  shopping,
  notes,
  journal,
  kitchen,
  health,
  exercise,
  chat,
  jobs,
  issues,
  home,
];
