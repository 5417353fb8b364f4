/*
 * Keeps each user's journals in a store collection of their own, so a lookup under another owner
 * finds nothing.
 */
import { randomUUID } from 'node:crypto';
import type { Journal } from '#/apps/journal/records.ts';
import type { Services } from '../family.ts';

export const journalsOf = ({ store }: Services, owner: string) =>
  store.records<Journal>('journals', owner);

export function addJournal(services: Services, owner: string, name = 'Journal'): Journal {
  const id = randomUUID();
  return journalsOf(services, owner).save(id, { id, name, privacy: 'private_to_user' });
}
