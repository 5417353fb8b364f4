/*
 * Stores a user's roles and carries them through their stages, from saved to applied to closed.
 * Changes go through one method that reads the current record, merges the change and saves it, so
 * a method may make several in a row and each builds on the last. Moving, closing and reopening
 * end in a shared step that logs an event and dates the change. Judging combines the flags' words
 * with checks of pay and place, and saves a score and a short assessment with the role.
 */
import { randomUUID } from 'node:crypto';
import {
  type CloseReason,
  type JobApplication,
  type JobEvent,
  type JobRole,
  latestFile,
  type RoleFile,
  type Stage,
  type Standing,
} from '#/apps/jobs/records.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { found, Refusal } from '../family.ts';
import type { Records, Store } from '../store.ts';
import { Companies } from './companies.ts';
import { farPlaceFlag, type Judgement, lowPayFlag, unjudged } from './lookingFor.ts';

/**
 * These are worked out when a role is read. Storing them would let them go stale, for example when
 * a company is renamed.
 */
type Derived =
  'company' | 'company_name' | 'findings' | 'not_found' | 'standing' | 'done_available';

/**
 * `not_found` holds flag ids here, while the role sent to the client lists whole flags under that
 * name.
 */
export interface StoredRole extends Omit<JobRole, Derived>, Judgement {}

export function standingOf({ stage, closed_reason }: StoredRole): Standing {
  // A closing reason outweighs the stage, which stays on the record while the role is closed.
  if (closed_reason) return closed_reason === 'dismissed' ? 'passed' : 'closed';
  if (!stage) return 'to_decide';
  if (stage === 'shortlisted') return 'going_for';
  // Every stage after applying counts as being in talks, and so would a newly added one.
  return stage === 'applied' ? 'sent' : 'in_talks';
}

/** Sending the application can't be ticked off: it is done by moving the role to the next stage. */
export const canMarkDone = ({ next_action_due, stage, next_action }: StoredRole): boolean =>
  next_action_due !== null && !(stage === 'shortlisted' && next_action === sendStep);

/**
 * Stored with the role and compared as text. If the wording changes, shortlisted roles saved with
 * the old one could be ticked off.
 */
const sendStep = 'Send the application';

/** A user's saved roles, and their progress through the stages. */
export class Roles {
  readonly companies: Companies;
  private readonly records: Records<StoredRole>;

  constructor(store: Store, owner: string) {
    this.companies = new Companies(store, owner);
    this.records = store.records('job-roles', owner);
  }

  list = (): StoredRole[] => this.records.list();

  get = (uuid: string): StoredRole => found(this.records.get(uuid), 'Role');

  at = (company: string) => this.list().filter((role) => role.company_uuid === company);

  nameOf = (role: StoredRole) => `${role.title} at ${this.companies.get(role.company_uuid).name}`;

  withAddress = (url: string) =>
    this.list().filter((role) => role.url && advertOf(role.url) === advertOf(url));

  add(given: Pick<StoredRole, 'title' | 'company_uuid' | 'first_seen_on'> & Partial<StoredRole>) {
    const uuid = randomUUID();
    // A role starts with no stage and no event, and the given fields win over the blanks. The new
    // id comes last so that nothing given replaces it.
    return this.records.save(uuid, { ...blank, ...given, uuid });
  }

  /**
   * Doesn't check whether the role is open. Methods that need an open role call `open` first.
   */
  change = (uuid: string, change: Partial<StoredRole>): StoredRole =>
    this.records.save(uuid, { ...this.get(uuid), ...change });

  /** Each stage sets its own next step. */
  moveTo(uuid: string, stage: Stage, on: string): StoredRole {
    const role = this.open(uuid);
    // Repeating a move adds no second event and keeps the first dates and the copy of what was
    // sent.
    if (role.stage === stage) return role;
    const application = role.application ?? unprepared;
    // Clears the old step before a new one is set. Stages other than the two below leave the role
    // without a next step.
    this.change(uuid, { stage, application, ...noStep });
    if (stage === 'shortlisted') {
      // Shortlisted on 9 March, the application is due on 12 March.
      this.change(uuid, { next_action: sendStep, next_action_due: addDays(on, 3) });
    }
    if (stage === 'applied') {
      const cv = latestFile(role.files) ?? null;
      // An earlier copy is taken out first, so that the new copy doesn't contain it. The copy
      // keeps the texts and the newest CV as they were on that day. It is null if there is neither
      // a channel nor a CV, because then there is nothing to record.
      const { sent: _, ...texts } = application;
      const sent = texts.channel || cv ? { ...texts, sent_at: on, sent_by: 'you', cv } : null;
      // Applied on 9 March, the follow-up is due on 19 March.
      this.change(uuid, {
        applied_on: on,
        application: { ...texts, sent },
        next_action: 'Follow up',
        next_action_due: addDays(on, 10),
      });
    }
    return this.stageChanged(uuid, { at: on, to_stage: stage });
  }

  close(uuid: string, reason: CloseReason, on: string): StoredRole {
    // The stage and next step stay as they are, so reopening brings back the former standing.
    this.change(this.open(uuid).uuid, { closed_reason: reason });
    return this.stageChanged(uuid, { at: on, body: `Closed: ${reason}` });
  }

  reopen(uuid: string, on: string): StoredRole {
    if (!this.get(uuid).closed_reason) throw new Refusal(409, 'This role is open.');
    this.change(uuid, { closed_reason: null, pass_reason: null });
    return this.stageChanged(uuid, { at: on, body: 'Reopened' });
  }

  finishStep(uuid: string, on: string): StoredRole {
    const role = this.open(uuid);
    if (!canMarkDone(role)) throw new Refusal(409, 'There is no step to mark as done.');
    // The event takes its words from the step, so it is written with the role read before the step
    // is cleared. A step that has a date but no words is logged as “Next step”.
    this.addEvent(uuid, { kind: 'note', at: on, body: `Done: ${role.next_action ?? 'Next step'}` });
    return this.change(uuid, noStep);
  }

  /** Moves it by three days from its date, or from today if it is overdue. */
  snoozeStep(uuid: string, today: string): StoredRole {
    const due = this.open(uuid).next_action_due;
    if (!due) throw new Refusal(409, 'The next step has no day.');
    // With today 9 March, a step due on 12 March moves to 15 March, and one due on 7 March moves
    // to 12 March.
    return this.change(uuid, { next_action_due: addDays(due > today ? due : today, 3) });
  }

  addEvent(uuid: string, given: Pick<JobEvent, 'kind' | 'at'> & Partial<JobEvent>): JobEvent {
    const event = { ...blankEvent, ...given, uuid: randomUUID() };
    // Events are added at the end, while files are added at the front. Both build a new array,
    // because a new role shares its empty ones with the blank record.
    this.change(uuid, { events: [...this.get(uuid).events, event] });
    return event;
  }

  addFile(uuid: string, given: Omit<RoleFile, 'uuid'>): RoleFile {
    const file = { ...given, uuid: randomUUID() };
    this.change(uuid, { files: [file, ...this.get(uuid).files] });
    return file;
  }

  /** Creates an application for the advert's page, with one answer from the profile. */
  prepare(uuid: string): StoredRole {
    const { url, title, application } = this.get(uuid);
    const { about_md } = this.companies.lookingFor.profile();
    const answer = about_md || `I would like to work with you as ${title}.`;
    const questions = [{ label: 'About you', answer, optional: false, character_limit: null }];
    // Channel, form address and questions are replaced, so preparing again discards edited
    // answers. Other texts of an existing application are kept.
    return this.change(uuid, {
      application: { ...(application ?? unprepared), channel: 'ats', form_url: url, questions },
    });
  }

  /** Based on the words of the flags, the pay and the place. The first positive flag counts most. */
  judge(uuid: string, at: string): StoredRole {
    const role = this.get(uuid);
    const { lookingFor } = this.companies;
    const judgement = lookingFor.judge([role.title, role.work_mode, role.description_md], at);
    // Added before the findings are joined, so that pay and place count in the score as well.
    judgement.found.push(...this.builtinFindings(role));
    const findings = lookingFor.findings(
      judgement.found,
      this.companies.get(role.company_uuid).found,
    );
    const goodSigns = lookingFor.flags.list().filter(({ kind }) => kind === 'good');
    // A good flag weighs less the further down the user's list it stands: 1.5, 1.2, 0.9, 0.6, then
    // 0.4 for all later ones. Each issue takes off 1.4 wherever it stands.
    const weights = findings.map(({ flag }) =>
      flag.kind === 'good' ? Math.max(0.4, 1.5 - 0.3 * goodSigns.indexOf(flag)) : -1.4,
    );
    // Starts from the middle, 5. The first good flag and one issue give 5 + 1.5 - 1.4 = 5.1. Four
    // issues alone give -0.6, which is raised to 0 below.
    const score = weights.reduce((sum, weight) => sum + weight, 5);
    const names = (kind: string) =>
      findings.flatMap(({ flag }) => (flag.kind === kind ? flag.name : [])).join(', ');
    // `unread` must follow the judgement, which brings its own null. A role without a description
    // is still scored, from its title, work mode, pay and place.
    return this.change(uuid, {
      ...judgement,
      unread: role.description_md ? null : 'the advert’s text',
      fit_score: Math.round(Math.min(10, Math.max(0, score)) * 10) / 10,
      assessment: {
        summary: `For it: ${names('good') || 'nothing found'}. Against it: ${names('issue') || 'nothing found'}.`,
        why_good: null,
        why_bad: null,
        concerns: null,
        details_md: null,
        questions_md: null,
        score_breakdown: null,
        assessed_at: at,
        assessed_by: 'A script',
      },
    });
  }

  private builtinFindings({ pay_max, pay_currency, location, work_mode }: StoredRole) {
    const profile = this.companies.lookingFor.profile();
    const findings: Judgement['found'] = [];
    // Amounts are compared in the same currency only, as nothing is converted. The top of the
    // range is what counts: 50,000 to 70,000 passes a floor of 60,000. Without a floor, no pay of
    // zero or more is too low.
    const isComparable = pay_max !== null && pay_currency === profile.pay_currency;
    if (isComparable && pay_max < (profile.pay_floor ?? 0)) {
      findings.push({ flag: lowPayFlag, why: 'The range ends below your line.' });
    }
    // The work mode is searched too, so a place in the profile can match either how or where the
    // work is done.
    const where = `${location} ${work_mode}`.toLowerCase();
    const isNear = profile.places.some(({ name }) => where.includes(name.toLowerCase()));
    // A role without a location, or a profile without places, gives nothing to compare and so no
    // finding.
    if (location && profile.places.length > 0 && !isNear) {
      findings.push({ flag: farPlaceFlag, why: `${location} is none of your places.` });
    }
    return findings;
  }

  /**
   * Every change of standing should end here: the lists sort by this date, and the overview's
   * figures use it to pick recent roles.
   */
  private stageChanged(uuid: string, event: Pick<JobEvent, 'at'> & Partial<JobEvent>): StoredRole {
    this.addEvent(uuid, { kind: 'stage', ...event });
    return this.change(uuid, { stage_changed_at: event.at });
  }

  private open(uuid: string): StoredRole {
    const role = this.get(uuid);
    if (role.closed_reason) throw new Refusal(409, 'This role is closed.');
    return role;
  }
}

/** Identifies an advert by its address, without scheme, fragment and tracking parameters. */
function advertOf(address: string): string {
  // Text that isn't a full address is compared as it stands.
  if (!URL.canParse(address)) return address;
  const { host, pathname, searchParams } = new URL(address);
  // Other parameters stay, since they may be what tells two adverts apart, and their order
  // matters. A slash at the end of the path does not.
  const query = [...searchParams].filter(([name]) => !name.startsWith('utm_'));
  return `${host}${pathname.replace(/\/$/, '')}?${new URLSearchParams(query)}`;
}

/**
 * All three fields go together, so that a time left from the old step doesn't end up on the next
 * one.
 */
const noStep = { next_action: null, next_action_due: null, next_action_time: null };

export const unprepared: JobApplication = {
  channel: null,
  email_address: null,
  email_subject: null,
  materials_md: null,
  form_url: null,
  questions: [],
  sent: null,
};

const blankEvent = {
  body: '',
  round: null,
  scheduled_at: null,
  with_whom: null,
  undone: false,
  to_stage: null,
};

/**
 * New roles share these arrays until their first change, so code must replace them and not push to
 * them.
 */
const blank: Omit<StoredRole, 'uuid' | 'title' | 'company_uuid' | 'first_seen_on'> = {
  ...unjudged,
  ...noStep,
  url: null,
  description_md: null,
  location: null,
  location_note: null,
  work_mode: null,
  pay_min: null,
  pay_max: null,
  pay_currency: null,
  pay_note: null,
  fit_score: null,
  assessment: null,
  stage: null,
  stage_changed_at: null,
  closed_reason: null,
  pass_reason: null,
  applied_on: null,
  notes: '',
  application: null,
  files: [],
  events: [],
};
