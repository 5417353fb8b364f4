/*
 * Keeps a user's shopping preferences as records under random ids. Adding and changing both end in
 * `save`, which writes a whole record, so a change replaces all fields of the body and keeps only
 * the id and the time of creation.
 */
import { randomUUID } from 'node:crypto';
import type { PreferenceBody, ShoppingPreference } from '#/apps/shopping/preferences/records.ts';
import { found, type Services } from '../family.ts';
import type { Records } from '../store.ts';

/** Sizes, shops, brands and things that the user owns. */
export class Preferences {
  private readonly services: Services;
  private readonly records: Records<ShoppingPreference>;

  constructor(services: Services, owner: string) {
    this.services = services;
    this.records = services.store.records('shopping-preferences', owner);
  }

  list(): ShoppingPreference[] {
    return this.records.list();
  }

  add(body: PreferenceBody): ShoppingPreference {
    return this.save(randomUUID(), this.services.now().toISOString(), body);
  }

  /**
   * Looks the record up first, so that an unknown id cannot create one.
   */
  change(id: string, body: PreferenceBody): ShoppingPreference {
    return this.save(id, found(this.records.get(id), 'Preference').created_at, body);
  }

  remove(id: string): ShoppingPreference {
    const removed = found(this.records.get(id), 'Preference');
    this.records.remove(id);
    return removed;
  }

  /**
   * The order of the spread matters: the nulls fill in what the body leaves out, while the id and
   * creation time come last and win over it.
   */
  private save(uuid: string, created_at: string, body: PreferenceBody): ShoppingPreference {
    return this.records.save(uuid, {
      source_date: null,
      source_chat: null,
      ...body,
      uuid,
      created_at,
    });
  }
}
