/*
 * Builds the journal's paths. Ids are encoded, so a slash in one can't split it into two segments.
 */
import { unsavedId } from '#/platform/randomId.ts';

export const journalPath = '/journal';
export const dayPath = (day: string) => `/journal/days/${day}`;
export const entryPath = (id: string) => `/journal/entries/${encodeURIComponent(id)}`;
export const reflectionPath = (id: string) => `/journal/reflections/${encodeURIComponent(id)}`;

/**
 * Asks for an id on each call, so keep the result instead of calling again.
 */
export const newReflectionPath = () => reflectionPath(unsavedId());

export const journalCrumb = { label: 'Journal', path: journalPath };
