/*
 * Builds the addresses of the Feelings pages, so that links and breadcrumbs share one spelling.
 * Ids are encoded, while dates go in as they are and should be plain ones such as 2026-03-09.
 */
import { unsavedId } from '#/platform/randomId.ts';
import type { SetupKind } from './records.ts';

export const feelingsPath = '/health/feelings';
export const setupPath = `${feelingsPath}/setup`;

export const feelingsDayPath = (date: string) => `${feelingsPath}?date=${date}`;
export const drawPath = (date: string) => `${feelingsPath}/draw?date=${date}`;
/**
 * Makes an id at each call, so two calls lead to two different new items. The set-up page
 * recognises such an id by `isUnsaved` and starts a new definition for it.
 */
export const newItemPath = (kind: SetupKind) => setupItemPath(kind, unsavedId());
export const setupItemPath = (kind: SetupKind, uuid: string) =>
  `${setupPath}/${kind}/${encodeURIComponent(uuid)}`;
export const checkInPath = (moment: string) =>
  `${feelingsPath}/check-in?moment=${encodeURIComponent(moment)}`;
export const whyPath = (moment: string, date: string) =>
  `${feelingsPath}/why/${encodeURIComponent(moment)}?date=${date}`;

/** The breadcrumbs of a page of Feelings; with a date they link back to that day. */
export const feelingsTrail = (date?: string) => [
  { label: 'Health', path: '/health' },
  { label: 'Feelings', path: date ? feelingsDayPath(date) : feelingsPath },
];
