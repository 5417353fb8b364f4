/*
 * Keeps a user's skills as versions and works out which text is in force. Shipped versions are
 * computed from shipped.ts, and the user's are stored in one record per name. history() joins the
 * two and decides on the active, base and waiting versions; the reading methods and the checks
 * before a write build on it. save() adds or continues a version, whereas removeOverride() and
 * choose() change the `override` field, which decides whether the user's text or the shipped one
 * applies.
 */
import { randomUUID } from 'node:crypto';
import { diff3Merge } from 'node-diff3';
import type {
  ChatSkill,
  SkillChange,
  SkillChangeChoice,
  SkillText,
  SkillVersion,
} from '#/apps/chat/skills/records.ts';
import { found, Refusal, type Services } from '../../family.ts';
import { shippedSkills } from './shipped.ts';

/** A skill without its usage counts. */
export type Skill = Omit<ChatSkill, 'last_used_at' | 'total_uses' | 'weekly_counts'>;

interface Version extends SkillText {
  id: string;
  owner: 'ostrel' | 'user';
  date: string;
  change_note: string | null;
}

/** Everything that a user has written under one name. The versions are kept when an override is removed. */
interface Written {
  name: string;
  /**
   * Set by the first save under this name and kept by later ones.
   */
  author: string;
  versions: Version[];
  /**
   * baseId is the shipped text that the user's version builds on, and reviewedId the shipped text
   * that the user last decided about. They differ after a newer text was turned down. Null means
   * that the shipped text applies, or that the skill is the user's own.
   */
  override: { since: string; baseId: string; reviewedId: string } | null;
}

interface SaveOptions {
  /** The version created by the current visit to the editor, if any. */
  versionId?: string | undefined;
  author?: string;
  changeNote?: string;
  /** For a sample: the override is based on the text that was shipped at that time. */
  date?: string;
}

/** A user's skills: the shipped ones, their overrides, and the user's own. */
export class Skills {
  private readonly services: Services;
  private readonly written;

  constructor(services: Services, owner: string) {
    this.services = services;
    this.written = services.store.records<Written>('chat-skills', owner);
  }

  list(): Skill[] {
    // An overridden skill occurs in both lists; the Set keeps its first place, among the shipped
    // ones.
    const names = [...shippedSkills, ...this.written.list()].map(({ name }) => name);
    return [...new Set(names)].map((name) => this.get(name));
  }

  find(name: string): Skill | undefined {
    const { all, active, override, shipped, waiting } = this.history(name);
    if (!active) return undefined;
    // An override wins over a shipped text, and a name without either is the user's own. A skill
    // with a shipped text names 'ostrel' as its author even when overridden.
    return {
      name,
      title: active.title,
      description: active.description,
      body: active.body,
      app: shippedSkills.find((skill) => skill.name === name)?.app ?? 'chat',
      source: override ? 'override' : shipped.length ? 'ostrel' : 'yours',
      author: (!shipped.length && this.written.get(name)?.author) || 'ostrel',
      added_at: (all[0] ?? active).date,
      updated_at: active.date,
      has_ostrel_update: Boolean(waiting),
    };
  }

  get = (name: string): Skill => found(this.find(name), 'Skill');

  overriddenSince = (name: string): string | undefined => this.history(name).override?.since;

  /** Newest first. */
  versions(name: string): (SkillVersion & { body: string })[] {
    // get() comes first so that an unknown name is rejected rather than giving an empty list.
    const { all, active, base, waiting } = this.history(this.get(name).name);
    // reverse() works in place, which is fine because history() builds a new array on each call.
    return all.reverse().map(({ id, owner, date, change_note, body }) => ({
      ...{ id, owner, date, change_note, body },
      is_active: id === active?.id,
      is_base: id === base?.id,
      is_new: id === waiting?.id,
    }));
  }

  /** Creates a skill, a version, or an override of a shipped text. Returns the version's id. */
  save(name: string, text: SkillText, options: SaveOptions = {}): string {
    const { versionId, author = 'user', changeNote = null } = options;
    const date = options.date ?? this.services.now().toISOString();
    const { shipped, own, active, override } = this.history(name);
    // Only the active version is continued: one that has been replaced in the meantime doesn't change.
    const continues = active?.owner === 'user' && active.id === versionId;
    // Continuing keeps the id: the filter below drops the earlier copy, and the new text goes to
    // the end of the list, where history() looks for the active one. One visit to the editor thus
    // leaves one version.
    const id = continues ? active.id : randomUUID();
    // Takes the latest shipped text that is no newer than the save, or the oldest if all are
    // newer. The dates are compared as text, so options.date needs the same ISO form as
    // toISOString() gives. Undefined for a name that isn't shipped.
    const baseId = (shipped.findLast((version) => version.date <= date) ?? shipped[0])?.id;
    // An existing override keeps its start and its base through later saves. After a removal, the
    // next save starts a new one, based on the text shipped by then.
    this.written.save(name, {
      name,
      author: this.written.get(name)?.author ?? author,
      versions: [
        ...own.filter((version) => version.id !== id),
        { ...text, id, owner: 'user', date, change_note: changeNote },
      ],
      override: override ?? (baseId ? { since: date, baseId, reviewedId: baseId } : null),
    });
    return id;
  }

  removeOverride(name: string): void {
    // A shipped skill without an override passes this check, and the call then changes nothing of
    // substance.
    if (this.get(name).source === 'yours') throw new Refusal(409, 'This skill is no override.');
    this.changeOverride(name, null);
  }

  change(name: string): SkillChange {
    const { active, base, waiting } = this.history(name);
    if (!active || !base || !waiting) throw new Refusal(404, 'There is no newer text to review.');
    const part = ({ id, date, body }: Version) => ({ id, date, body });
    return {
      ostrel: part(waiting),
      base: part(base),
      override: part(active),
      merged: mergeLines(active.body, base.body, waiting.body),
      change_note: waiting.change_note,
    };
  }

  /**
   * Settles a waiting shipped text by merging it in, keeping the user's text, or going back to the
   * shipped one.
   */
  choose(name: string, choice: SkillChangeChoice, reviewedId: string): void {
    const { title, description } = this.get(name);
    const { override, waiting } = this.history(name);
    // The user decided about the text on their screen. If another one is waiting by now, or none,
    // the choice no longer applies.
    if (!override || waiting?.id !== reviewedId) throw new Refusal(409, 'This text has moved on.');
    if (choice === 'add') {
      const body = this.change(name).merged;
      if (body === null) throw new Refusal(409, 'These texts cannot be merged.');
      this.save(name, { title, description, body }, { changeNote: "With Ostrel's change" });
    }
    // With base ostrel-1 and ostrel-2 waiting, 'add' moves both ids to ostrel-2, while 'keep'
    // moves reviewedId alone. The base stays at ostrel-1 because the user's text still lacks the
    // change, so a later merge will include it.
    const baseId = choice === 'add' ? reviewedId : override.baseId;
    this.changeOverride(name, choice === 'remove' ? null : { ...override, baseId, reviewedId });
  }

  private changeOverride(name: string, override: Written['override']): void {
    const written = this.written.get(name);
    // Stored versions remain, so removing an override loses no text.
    if (written) this.written.save(name, { ...written, override });
  }

  private history(name: string) {
    const shipped = shippedVersions(this.services, name);
    const { versions: own = [], override = null } = this.written.get(name) ?? {};
    const newest = shipped.at(-1);
    // `waiting` needs an override: without one the newest shipped text is already active. Old user
    // versions can exist beside that, so `active` goes by the override and not by the latest date.
    return {
      shipped,
      own,
      override,
      all: [...shipped, ...own].sort((a, b) => Date.parse(a.date) - Date.parse(b.date)),
      active: override || !newest ? own.at(-1) : newest,
      base: shipped.find(({ id }) => id === override?.baseId),
      waiting: override && override.reviewedId !== newest?.id ? newest : undefined,
    };
  }
}

function shippedVersions({ store, now }: Services, name: string): Version[] {
  const skill = shippedSkills.find((one) => one.name === name);
  if (!skill) return [];
  const starts = store.records<{ at: number }>('chat-skills-shipped', 'server');
  // The first call stores the moment, and later ones reuse it. Otherwise the shipped dates would
  // move along with the clock, and an override could appear older than its base.
  const { at } = starts.get('first') ?? starts.save('first', { at: now().getTime() });
  // Ids come from the position, so a text inserted before others would shift the ids that stored
  // overrides refer to.
  return skill.texts.map(({ daysAgo, body, change_note = null }, index) => ({
    ...{ title: skill.title, description: skill.description, body, change_note },
    id: `ostrel-${index + 1}`,
    owner: 'ostrel',
    date: new Date(at - daysAgo * 86_400_000).toISOString(),
  }));
}

/** Merges both changes to a text; null if they change the same lines. */
function mergeLines(mine: string, base: string, theirs: string): string | null {
  // Either line ending is accepted, so that a pasted text with \r\n doesn't count as changed in
  // every line.
  const lines = (text: string) => text.split(/\r?\n/);
  const regions = diff3Merge(lines(mine), lines(base), lines(theirs));
  if (regions.some(({ conflict }) => conflict)) return null;
  return regions.flatMap(({ ok }) => ok ?? []).join('\n');
}

/**
 * Uses.page() looks for the exact words 'Your override' in stored replies, so the two wordings
 * must stay the same.
 */
export const versionLabel = ({ source }: Skill): string =>
  ({ ostrel: "Ostrel's", yours: 'Yours', override: 'Your override' })[source];

/** "Plan my Week!" gives "plan-my-week". */
export function skillNameOf(words: string): string {
  // NFD splits "é" into "e" and an accent, which is then removed: "Café Visits" gives
  // "cafe-visits". Words without Latin letters or digits give '', which readSkillFile() refuses.
  const parts = words
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .match(/[a-z0-9]+/g);
  // The cut at 60 characters can fall just after a hyphen, which is then dropped.
  return (parts ?? []).join('-').slice(0, 60).replace(/-$/, '');
}
