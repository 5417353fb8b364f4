/*
 * Keeps one user's categories, entries, rules and devices consistent while they change. The public
 * methods build a complete record and pass it to `saveCategory`, `saveEntry` or `saveRule`, which
 * check it against the others before it's stored. Changes to existing categories, entries and
 * rules must name the revision they're based on, so that an outdated copy can't overwrite a newer
 * one. Refusals are thrown before the record in question is saved.
 */
import { createHash, randomBytes, randomUUID } from 'node:crypto';
import type {
  EntryBody,
  RecorderDevice,
  RuleBody,
  TimeCategory,
  TimeEntry,
  TimeRule,
} from '#/apps/time/records.ts';
import { found, Refusal, type Services } from '../family.ts';
import type { Records } from '../store.ts';
import type { ChangedCategory, NewCategory } from './bodies.ts';

/**
 * The path is computed when a category is read, so renaming an area also changes the paths of its
 * activities.
 */
type StoredCategory = Omit<TimeCategory, 'path'>;

/** A window that had the focus, with its times in milliseconds. */
export interface WindowSpan {
  app: string;
  title: string | null;
  from: number;
  to: number;
}

/** A user's tracked time, and the rules for changing it. */
export class Tracker {
  readonly entries: Records<TimeEntry>;
  readonly rules: Records<TimeRule>;
  /**
   * The key itself isn't kept, only its SHA-256 hash.
   */
  readonly devices: Records<{ device: RecorderDevice; keyHash: string }>;
  readonly apps: Records<{ name: string | null; icon: { version: string; png: string } | null }>;
  /** By the UTC day on which they start. */
  readonly spans: Records<{ spans: WindowSpan[] }>;
  readonly now: () => Date;
  /**
   * Private, unlike the other records, so that categories are read with their path and written
   * through the check for names.
   */
  private readonly stored: Records<StoredCategory>;

  constructor({ store, now }: Services, owner: string) {
    this.stored = store.records('time/categories', owner);
    this.entries = store.records('time/entries', owner);
    this.rules = store.records('time/rules', owner);
    this.devices = store.records('time/devices', owner);
    this.apps = store.records('time/apps', owner);
    this.spans = store.records('time/spans', owner);
    this.now = now;
  }

  /**
   * Archived categories are included.
   */
  categories(): TimeCategory[] {
    return this.stored.list().map((category) => this.withPath(category));
  }

  addCategory({ icon = null, ...given }: NewCategory): TimeCategory {
    // There are just two levels: a parent must exist and must not have a parent itself.
    if (given.parent_id && found(this.stored.get(given.parent_id), 'Area').parent_id) {
      throw new Refusal(422, 'An activity belongs inside an area.');
    }
    return this.saveCategory({ ...given, icon, id: randomUUID(), archived: false, revision: 1 });
  }

  /**
   * An icon that is left out keeps the old one, while null removes it. The area can't be changed
   * here.
   */
  changeCategory(id: string, { icon, ...given }: ChangedCategory): TimeCategory {
    const old = atRevision(this.stored.get(id), given.revision, 'Category');
    return this.saveCategory({
      ...old,
      ...given,
      icon: icon === undefined ? old.icon : icon,
      revision: old.revision + 1,
    });
  }

  /** Returns the category with this path, creating any missing part of it. */
  resolve(path: string): TimeCategory {
    // A name may itself contain the path separator.
    const same = this.categories().find((category) => category.path === path);
    // The exact path is tried first. Splitting "In › Out" would otherwise look for an area "In",
    // even though a category has that full name.
    if (same) return same;
    const names = path.split('›').map((name) => name.trim());
    const [areaName = '', activityName] = names;
    // The whole path is checked before anything is created, so a bad activity name doesn't leave a
    // new area behind.
    if (names.length > 2 || names.some((name) => !name || name.length > 60)) {
      throw new Refusal(
        422,
        'Name an area, or an area › an activity, in at most 60 characters each.',
      );
    }
    // Looks for the name on its own level, whatever its case, and adds it only if it's missing.
    const step = (name: string, parent_id: string | null, color: number) => {
      const known = this.named(name, parent_id);
      return known ? this.withPath(known) : this.addCategory({ name, parent_id, color });
    };
    // A new area takes the number of existing areas as its colour, from 0 to 7: the fifth gets 4
    // and the ninth 0 again. A new activity takes over the colour of its area.
    const area = step(
      areaName,
      null,
      this.stored.list().filter((one) => !one.parent_id).length % 8,
    );
    return activityName ? step(activityName, area.id, area.color) : area;
  }

  addEntry(given: EntryBody, source = 'manual'): TimeEntry {
    return this.saveEntry({ ...given, id: randomUUID(), source, revision: 1 });
  }

  changeEntry(id: string, given: EntryBody, revision: number): TimeEntry {
    const old = atRevision(this.entries.get(id), revision, 'Entry');
    // `given` has no id or source, so those of the old entry stay.
    return this.saveEntry({ ...old, ...given, revision: revision + 1 });
  }

  /** Stopping twice, for example from the tray and the page, keeps the first end. */
  stopEntry(id: string): TimeEntry {
    const old = found(this.entries.get(id), 'Entry');
    if (old.ended_at) return old;
    // The clock of the device that started it may be ahead.
    const end = Math.max(this.now().getTime(), Date.parse(old.started_at) + 1);
    // If the start is ahead of the clock, the entry ends one millisecond after it, as an end must
    // come after its start. No check for overlaps is needed: the entry was stored without an end,
    // and giving it one only makes it shorter.
    return this.entries.save(id, {
      ...old,
      ended_at: new Date(end).toISOString(),
      revision: old.revision + 1,
    });
  }

  rulesInOrder(): TimeRule[] {
    // Entries are sorted by the first rule that fits, so callers depend on this order.
    return this.rules.list().sort((a, b) => a.position - b.position);
  }

  addRule(given: RuleBody): TimeRule {
    // A new rule goes last and so doesn't take anything from the existing ones. One more than the
    // highest position is used, not the count, because removed rules leave gaps.
    const position = (this.rulesInOrder().at(-1)?.position ?? 0) + 1;
    return this.saveRule({ ...given, id: randomUUID(), position, revision: 1 });
  }

  changeRule(id: string, given: RuleBody, revision: number): TimeRule {
    const old = atRevision(this.rules.get(id), revision, 'Rule');
    return this.saveRule({ ...old, ...given, revision: revision + 1 });
  }

  orderRules(ids: string[]): TimeRule[] {
    const rules = this.rules.list();
    // With equal lengths and every rule present, the list holds each id exactly once. An unknown
    // or repeated id would push out another and is refused.
    if (ids.length !== rules.length || rules.some(({ id }) => !ids.includes(id))) {
      throw new Refusal(409, 'The rules changed somewhere else. Try again.');
    }
    for (const rule of rules) {
      const position = ids.indexOf(rule.id) + 1;
      // Only rules that moved are saved. Their revision stays the same, so a form that is open on
      // one of them can still be saved.
      if (position !== rule.position) this.rules.save(rule.id, { ...rule, position });
    }
    return this.rulesInOrder();
  }

  addDevice(given: Pick<RecorderDevice, 'name' | 'kind'>) {
    // 32 random bytes become a text of 43 characters that can be used in addresses and headers
    // without escaping.
    const key = randomBytes(32).toString('base64url');
    const device: RecorderDevice = {
      ...given,
      id: randomUUID(),
      created_at: this.now().toISOString(),
      last_seen_at: null,
      revoked_at: null,
    };
    this.devices.save(device.id, {
      device,
      keyHash: createHash('sha256').update(key).digest('hex'),
    });
    // The caller has to pass the key on now, since it can't be recovered from the hash later.
    return { device, key };
  }

  revokeDevice(id: string): void {
    const { device, keyHash } = found(this.devices.get(id), 'Device');
    // Revoking again keeps the first time.
    const revoked_at = device.revoked_at ?? this.now().toISOString();
    this.devices.save(id, { device: { ...device, revoked_at }, keyHash });
  }

  private withPath(category: StoredCategory): TimeCategory {
    const area = category.parent_id && this.stored.get(category.parent_id);
    return { ...category, path: area ? `${area.name} › ${category.name}` : category.name };
  }

  /**
   * Names are compared within one area only, so two areas may each have an activity called "Mail".
   */
  private named(name: string, parent: string | null) {
    return this.stored
      .list()
      .find((one) => one.parent_id === parent && one.name.toLowerCase() === name.toLowerCase());
  }

  private saveCategory(category: StoredCategory): TimeCategory {
    const twin = this.named(category.name, category.parent_id);
    // The category may find itself here, which lets a change keep its name or alter only its case.
    if (twin && twin.id !== category.id)
      throw new Refusal(409, 'A category of this name is already there.');
    return this.withPath(this.stored.save(category.id, category));
  }

  private saveEntry(entry: TimeEntry): TimeEntry {
    found(this.stored.get(entry.category_id), 'Category');
    // Times are compared as text, here and in the search for overlaps. That equals their order in
    // time only as long as all of them are written in the same form.
    if (entry.ended_at && entry.ended_at <= entry.started_at)
      throw new Refusal(422, 'The end must be after the start.');
    // A running entry has no end, so it always overlaps a second one.
    const beginsBeforeEnd = (a: TimeEntry, b: TimeEntry) =>
      !b.ended_at || a.started_at < b.ended_at;
    // Two entries overlap if each begins before the other ends. The comparison is strict, so one
    // may end at 10:00 and the next begin at 10:00. The entry's own stored copy is left out, or no
    // entry could be changed.
    const conflicts = this.entries
      .list()
      .filter(
        (other) =>
          other.id !== entry.id && beginsBeforeEnd(entry, other) && beginsBeforeEnd(other, entry),
      )
      .sort((a, b) => a.started_at.localeCompare(b.started_at));
    if (conflicts.length) {
      // The conflicting entries are sent along in order of their start, so that the client can
      // show them.
      throw new Refusal(409, {
        code: 'entry_overlap',
        message: overlapMessage(entry, conflicts),
        conflicts,
      });
    }
    return this.entries.save(entry.id, entry);
  }

  private saveRule(rule: TimeRule): TimeRule {
    // A rule without any condition would fit every window and hide all the rules after it.
    if (!rule.app_id && !rule.title_contains)
      throw new Refusal(422, 'Enter an app id, a title text, or both.');
    // A rule that ignores drops any category it was sent with. Any other must name one that
    // exists.
    const category_id =
      rule.action === 'ignore'
        ? null
        : found(this.stored.get(rule.category_id ?? ''), 'Category').id;
    return this.rules.save(rule.id, { ...rule, category_id });
  }
}

/** The form that starts a timer shows this message without a list. */
function overlapMessage(entry: TimeEntry, conflicts: TimeEntry[]): string {
  // An entry without an end can collide in two ways: with another timer, or with a finished entry
  // that ends after its start.
  if (entry.ended_at) return 'This overlaps another entry.';
  return conflicts.some((other) => !other.ended_at)
    ? 'A timer is already running.'
    : 'The timer would run into an entry that ends later. Move or delete that entry first.';
}

function atRevision<T extends { revision: number }>(
  record: T | undefined,
  revision: number,
  what: string,
): T {
  // A missing record is refused first, so a conflict of revisions always concerns one that exists.
  const current = found(record, what);
  if (current.revision === revision) return current;
  throw new Refusal(409, {
    code: 'revision_conflict',
    message: `This ${what.toLowerCase()} changed somewhere else.`,
  });
}
