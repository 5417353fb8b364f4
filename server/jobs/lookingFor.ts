/*
 * Keeps one user's search profile, flags and rules, and decides which flags some texts match.
 * Judging yields flag ids with reasons, which are stored with the judged role or company; reading
 * them back joins the ids with the current flags, so a renamed flag shows its new name. Flags and
 * rules are each one ordered list saved whole, so a change reads the list, builds a new one and
 * replaces the record.
 */
import { randomUUID } from 'node:crypto';
import type { FlagFinding, JobFlag, JobRule, JobsProfile } from '#/apps/jobs/records.ts';
import { found, Refusal } from '../family.ts';
import type { Records, Store } from '../store.ts';
import { phraseFound, wordsOf } from './words.ts';

export type StoredRule = Omit<JobRule, 'caught_count'>;

/** Which flags apply to a role or a company, by their ids. */
export interface Judgement {
  found: { flag: string; why: string }[];
  not_found: string[];
  /**
   * Null means not judged yet, which differs from judged with nothing found.
   */
  judged_at: string | null;
  unread: string | null;
}

/**
 * Whatever spreads this object shares its two arrays, so they must be replaced and not pushed to.
 */
export const unjudged: Judgement = { found: [], not_found: [], judged_at: null, unread: null };

/** A user's search profile, flags and rules. */
export class LookingFor {
  readonly flags: OrderedList<JobFlag>;
  readonly rules: OrderedList<StoredRule>;
  private readonly profiles: Records<JobsProfile>;

  constructor(store: Store, owner: string) {
    this.flags = new OrderedList(store.records('job-flags', owner), 'Flag', builtinFlags);
    this.rules = new OrderedList(store.records('job-rules', owner), 'Rule', []);
    this.profiles = store.records('job-profile', owner);
  }

  profile = (): JobsProfile => this.profiles.get('mine') ?? emptyProfile;

  /**
   * The merge is shallow: a list given in the change replaces the stored list, so callers pass it
   * complete.
   */
  changeProfile = (change: Partial<JobsProfile>) =>
    this.profiles.save('mine', { ...this.profile(), ...change });

  keepCorrection(correction: { text: string; said_on: string }) {
    const kept = { uuid: randomUUID(), ...correction };
    this.changeProfile({ corrections: [...this.profile().corrections, kept] });
    return kept;
  }

  removeCorrection(uuid: string): void {
    const { corrections } = this.profile();
    const removed = corrections.find((correction) => correction.uuid === uuid);
    found(removed, 'Correction');
    this.changeProfile({ corrections: corrections.filter((other) => other !== removed) });
  }

  addFlag(flag: Pick<JobFlag, 'name' | 'looks_for' | 'kind'> & Partial<JobFlag>): JobFlag {
    this.refuseSecond(flag.name);
    const icon = flag.kind === 'good' ? 'icon:star' : 'icon:flag';
    // Values given by the caller win over the default icon and colour. The colour follows the
    // number of flags: with two flags the next gets 2, and with eight it starts again at 0.
    return this.flags.add({ icon, colour: this.flags.list().length % 8, builtin: false, ...flag });
  }

  changeFlag(uuid: string, change: Partial<JobFlag>): JobFlag {
    // The flag itself is left out of the comparison, so its own name can be given again or change
    // in letter case.
    if (change.name) this.refuseSecond(change.name, uuid);
    // A built-in flag can still get another name, icon or colour. What it looks for is fixed,
    // since code and not its text decides when it applies.
    if (change.kind || change.looks_for) this.refuseBuiltin(uuid);
    return this.flags.change(uuid, change);
  }

  removeFlag(uuid: string): void {
    this.refuseBuiltin(uuid);
    this.flags.remove(uuid);
  }

  /** Searches some texts for the words of each flag. */
  judge(texts: (string | null)[], at: string): Judgement {
    const words = wordsOf(...texts);
    const judgement: Judgement = { found: [], not_found: [], judged_at: at, unread: null };
    for (const { uuid, looks_for, builtin } of this.flags.list()) {
      // Built-in flags depend on pay and place, which these texts don't settle, so they go into
      // neither list here. Roles adds their findings after this search.
      if (builtin) continue;
      const phrase = phraseFound(looks_for, words)?.toLowerCase();
      if (phrase) judgement.found.push({ flag: uuid, why: `It mentions “${phrase}”.` });
      else judgement.not_found.push(uuid);
    }
    return judgement;
  }

  /** In the order of the flags. Findings of a removed flag are omitted. */
  findings(ofRole: Judgement['found'], ofCompany: Judgement['found']): FlagFinding[] {
    // Gives at most one finding for a flag. If both the role and the company have it, the role's
    // reason is shown and the source is “role”.
    return this.flags.list().flatMap((flag): FlagFinding[] => {
      const isIt = (finding: { flag: string }) => finding.flag === flag.uuid;
      const own = ofRole.find(isIt);
      const finding = own ?? ofCompany.find(isIt);
      return finding ? [{ flag, why: finding.why, source: own ? 'role' : 'company' }] : [];
    });
  }

  /**
   * A flag that is missing from a role's own words may still be found on its company, so flags
   * with a finding are taken out.
   */
  notFound = ({ not_found }: Judgement, findings: FlagFinding[]): JobFlag[] =>
    this.flags
      .list()
      .filter(({ uuid }) => not_found.includes(uuid))
      .filter(({ uuid }) => !findings.some(({ flag }) => flag.uuid === uuid));

  private refuseSecond(name: string, except?: string): void {
    const isTaken = this.flags
      .list()
      .some((flag) => flag.uuid !== except && flag.name.toLowerCase() === name.toLowerCase());
    if (isTaken) throw new Refusal(409, 'A flag of this name exists.');
  }

  private refuseBuiltin(uuid: string): void {
    if (this.flags.get(uuid).builtin) throw new Refusal(422, 'This flag is built in.');
  }
}

/** A short list in the user's own order, stored as one record. */
class OrderedList<Entry extends { uuid: string }> {
  private readonly records: Records<{ entries: Entry[] }>;
  private readonly what: string;
  /**
   * Shown until the first save. That save writes these entries out with the change, and from then
   * on the stored list is used, even when it is empty.
   */
  private readonly atFirst: Entry[];

  constructor(records: Records<{ entries: Entry[] }>, what: string, atFirst: Entry[]) {
    this.records = records;
    this.what = what;
    this.atFirst = atFirst;
  }

  list = (): readonly Entry[] => this.records.get('mine')?.entries ?? this.atFirst;

  get(uuid: string): Entry {
    const entry = this.list().find((one) => one.uuid === uuid);
    return found(entry, this.what);
  }

  add(fields: Omit<Entry, 'uuid'>): Entry {
    // The new id comes last, so it replaces one that slipped in with the fields.
    const entry = { ...fields, uuid: randomUUID() } as Entry;
    this.save([...this.list(), entry]);
    return entry;
  }

  change(uuid: string, change: Partial<Entry>): Entry {
    const changed = { ...this.get(uuid), ...change };
    this.save(this.list().map((entry) => (entry.uuid === uuid ? changed : entry)));
    return changed;
  }

  remove(uuid: string): void {
    const removed = this.get(uuid);
    this.save(this.list().filter((entry) => entry !== removed));
  }

  reorder(uuids: string[]): void {
    // Equal length and no duplicates, together with the lookup of each id below, mean that the new
    // order holds exactly the old entries. Of three entries, “a, b” fails by length and “a, a, b”
    // by the duplicate.
    if (new Set(uuids).size !== uuids.length || uuids.length !== this.list().length) {
      throw new Refusal(422, 'Name every entry once.');
    }
    this.save(uuids.map((uuid) => this.get(uuid)));
  }

  private save(entries: Entry[]): void {
    this.records.save('mine', { entries });
  }
}

/**
 * Stored findings refer to the built-in flags by these ids. With another id, earlier findings
 * would no longer match a flag and would disappear from view.
 */
export const lowPayFlag = 'b0117100-0000-4000-8000-000000000001';
export const farPlaceFlag = 'b0117100-0000-4000-8000-000000000002';

/**
 * For these flags `looks_for` is a description to read, not a phrase that is searched for.
 */
const builtinFlags: JobFlag[] = [
  {
    uuid: lowPayFlag,
    name: 'Low pay',
    looks_for: 'The range ends below your warn-below line',
    icon: 'icon:trending-down',
    colour: 7,
    kind: 'issue',
    builtin: true,
  },
  {
    uuid: farPlaceFlag,
    name: 'Not your place',
    looks_for: 'It is in none of your places',
    icon: 'icon:map-pin',
    colour: 1,
    kind: 'issue',
    builtin: true,
  },
];

/**
 * Stands in until the first change, which saves these fields along with the changed ones.
 */
const emptyProfile: JobsProfile = {
  headline: '',
  summary: '',
  places: [],
  pay_now: null,
  pay_floor: null,
  pay_currency: null,
  looking: 'open',
  about_md: '',
  corrections: [],
  watch_chat_session: null,
};
