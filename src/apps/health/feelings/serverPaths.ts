import { serverPath } from '#/api/serverPath.ts';
import type { Reminder, SetupKind } from './records.ts';

/** Where the server keeps the days, the definitions, the moments and the readings of levels. */

export const dayPath = (day: string) => serverPath`/feelings/days/${day}`;

export const listPath = (kind: SetupKind | 'moments') =>
  kind === 'feelings' ? '/feelings' : serverPath`/feelings/${kind}`;
export const itemPath = (kind: SetupKind | 'moments', uuid: string) =>
  listPath(kind) + serverPath`/${uuid}`;

export const readingsPath = '/feelings/readings';

export const remindersPath = '/feelings/reminders';
/** Names one of them: all are changed at the same path. */
export const reminderPath = ({ kind, level_uuid }: Pick<Reminder, 'kind' | 'level_uuid'>) =>
  `${remindersPath}/${level_uuid ?? kind}`;
