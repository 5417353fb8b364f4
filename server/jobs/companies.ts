/*
 * Keeps one user's companies, sorts them onto shelves and ties them to the rules that put them
 * there. Changes to a saved company go through `change`, which merges them into the stored record.
 * A company's rule is not stored as an object: `ruleOf` finds it through `rule_uuid` once the
 * company is sorted, and through the company's own words before that. The counts for each rule
 * rest on the same lookup, so they follow when rules or texts change.
 */
import { randomUUID } from 'node:crypto';
import type { JobCompany, JobRule, ShelfMoveRequest, ShelfTotals } from '#/apps/jobs/records.ts';
import { found, Refusal } from '../family.ts';
import type { Records, Store } from '../store.ts';
import { type Judgement, LookingFor, type StoredRule, unjudged } from './lookingFor.ts';
import { phraseFound, wordsOf } from './words.ts';

/**
 * `StoredCompany` leaves these out of what it takes from `JobCompany`.
 */
type Derived = 'findings' | 'not_found' | 'job_count' | 'counts' | 'rule' | 'jobs';

export interface StoredCompany extends Omit<JobCompany, Derived>, Judgement {
  /** The rule that put it on its shelf. */
  rule_uuid: string | null;
  has_logo: boolean;
}

/** A user's companies and their shelves. */
export class Companies {
  readonly lookingFor: LookingFor;
  private readonly records: Records<StoredCompany>;

  constructor(store: Store, owner: string) {
    this.lookingFor = new LookingFor(store, owner);
    this.records = store.records('job-companies', owner);
  }

  list = (): StoredCompany[] => this.records.list();

  get = (uuid: string): StoredCompany => found(this.records.get(uuid), 'Company');

  /**
   * Compares the whole name without regard to case and returns the first match.
   */
  named = (name: string): StoredCompany | undefined =>
    this.list().find((company) => company.name.toLowerCase() === name.toLowerCase());

  add(given: Pick<StoredCompany, 'name'> & Partial<StoredCompany>): StoredCompany {
    const uuid = randomUUID();
    // The order matters: given values replace the blanks, and the new id comes last so that
    // nothing given can replace it.
    return this.records.save(uuid, { ...blank, ...given, uuid });
  }

  /**
   * Reading the company first means that a change can't create one under an unknown id.
   */
  change = (uuid: string, change: Partial<StoredCompany>): StoredCompany =>
    this.records.save(uuid, { ...this.get(uuid), ...change });

  remove(uuid: string, roleCount: number): void {
    if (roleCount > 0) throw new Refusal(409, 'This company has saved roles.');
    this.records.remove(this.get(uuid).uuid);
  }

  /** A reason belongs to its shelf: moving a company without a reason removes the old one. */
  move({ company_uuids, shelf, rule_uuid, why }: ShelfMoveRequest): void {
    // Looked up before the loop, so that if the lookup refuses the id, no company has been moved
    // yet.
    if (rule_uuid) this.lookingFor.rules.get(rule_uuid);
    for (const uuid of company_uuids) {
      // A company already on this shelf keeps its reason and rule when the request brings neither.
      const stays = this.get(uuid).shelf === shelf && !why && !rule_uuid;
      if (!stays)
        this.change(uuid, { shelf, shelf_why: why ?? null, rule_uuid: rule_uuid ?? null });
    }
  }

  judge(uuid: string, at: string): StoredCompany {
    const company = this.get(uuid);
    // Takes in more than `ruleOf` does, which looks only at the sector and the two descriptions.
    const texts = [...describing(company), company.work_mode, company.money, company.research_md];
    return this.change(uuid, this.lookingFor.judge(texts, at));
  }

  /** The rule that put it on its shelf; for a company not yet sorted, the first rule that matches it. */
  ruleOf(company: StoredCompany): StoredRule | undefined {
    const rules = this.lookingFor.rules.list();
    // A company that was sorted without a rule has null here and matches none, even if its words
    // would fit one.
    if (company.shelf !== 'undecided') return rules.find(({ uuid }) => uuid === company.rule_uuid);
    const words = wordsOf(...describing(company));
    // The first match wins, so the order of the rules decides when several fit.
    return rules.find(({ looks_for }) => phraseFound(looks_for, words));
  }

  rulesWithCounts(): JobRule[] {
    // Each company counts for one rule at most, so the counts never add up to more than the number
    // of companies.
    const caught = this.list().map((company) => this.ruleOf(company)?.uuid);
    return this.lookingFor.rules.list().map((rule) => ({
      ...rule,
      caught_count: caught.filter((uuid) => uuid === rule.uuid).length,
    }));
  }
}

export function shelfTotals(companies: readonly StoredCompany[]): ShelfTotals {
  // Every shelf starts at 0, so empty ones are reported too. A shelf missing here would count up
  // from undefined and give NaN.
  const totals = { undecided: 0, watch: 0, good_role: 0, need_job: 0, not_for_me: 0 };
  for (const { shelf } of companies) totals[shelf] += 1;
  return totals;
}

const describing = ({ sector, does, summary }: StoredCompany) => [sector, does, summary];

/**
 * A new company starts undecided and unjudged, with null for what isn't known yet.
 */
const blank: Omit<StoredCompany, 'uuid' | 'name'> = {
  ...unjudged,
  shelf: 'undecided',
  shelf_why: null,
  rule_uuid: null,
  sector: null,
  does: null,
  summary: null,
  place: null,
  work_mode: null,
  people: null,
  money: null,
  website: null,
  careers_url: null,
  careers_note: null,
  careers_checked_on: null,
  research_md: null,
  notes: '',
  has_logo: false,
};
