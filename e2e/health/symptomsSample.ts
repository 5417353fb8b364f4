/*
 * Builds the page paths of two sample symptoms and of one episode each from the sample's ids, and
 * finds parts of a page by role, with names matched in full.
 */
import type { Page } from '@playwright/test';
import { sampleId } from '#server/health/symptoms/sampleHeadaches.ts';

/** The pages of the sample's symptoms. */
export const headache = `/symptoms/${sampleId(510)}`;
export const todaysHeadache = `${headache}/episodes/${sampleId(513)}`;
export const eczema = `/symptoms/${sampleId(520)}`;
export const handFlare = `${eczema}/episodes/${sampleId(523)}`;

export const mainOf = (page: Page) => page.getByRole('main');

export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

export const region = (page: Page, name: string) => page.getByRole('region', { name, exact: true });
