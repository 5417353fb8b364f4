import { randomId } from '#/platform/randomId.ts';

export const journalPath = '/journal';
export const dayPath = (day: string) => `/journal/days/${day}`;
export const entryPath = (id: string) => `/journal/entries/${encodeURIComponent(id)}`;
export const reflectionPath = (id: string) => `/journal/reflections/${encodeURIComponent(id)}`;

/** A reflection that has just begun has an id of its own until the server has given it one. */
export const newReflectionPath = () => reflectionPath(`new-${randomId()}`);
export const isUnsaved = (id: string) => id.startsWith('new-');

export const journalCrumb = { label: 'Journal', path: journalPath };
