import type { Records } from '../store.ts';

/** Shared by all parts of a user's kitchen. */
export interface Ground {
  records<T extends object>(kind: string): Records<T>;
  /** The current instant. */
  now(): string;
  zone: string;
}

/** Saves a record under a new id. */
export function add<T extends { id: string }>(records: Records<T>, record: Omit<T, 'id'>): T {
  const id = crypto.randomUUID();
  return records.save(id, { ...record, id } as T);
}
