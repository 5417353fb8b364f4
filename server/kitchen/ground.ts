import type { Records } from '../store.ts';

/** What each part of one user's kitchen stands on. */
export interface Ground {
  records<T extends object>(kind: string): Records<T>;
  /** The present instant. */
  now(): string;
  zone: string;
}

/** Saves a record under a new id. */
export function add<T extends { id: string }>(records: Records<T>, record: Omit<T, 'id'>): T {
  const id = crypto.randomUUID();
  return records.save(id, { ...record, id } as T);
}
