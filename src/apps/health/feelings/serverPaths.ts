import { serverPath } from '#/api/serverPath.ts';
import type { SetupKind } from './records.ts';

/** Where the server keeps the definitions, the moments and the readings of levels. */

export const listPath = (kind: SetupKind | 'moments') =>
  kind === 'feelings' ? '/feelings' : serverPath`/feelings/${kind}`;
export const itemPath = (kind: SetupKind | 'moments', uuid: string) =>
  listPath(kind) + serverPath`/${uuid}`;

export const readingsPath = '/feelings/readings';
