import type { CompanyShelf } from '#/ui/app/reply.ts';

/** A role as it appears in lists. */
export interface ListedRole {
  uuid: string;
  title: string;
  company_name: string;
  company_uuid: string;
  location: string | null;
  location_note: string | null;
  work_mode: string | null;
  /** Per year, as is `pay_max`. */
  pay_min: number | null;
  pay_max: number | null;
  pay_currency: string | null;
  pay_note: string | null;
  /** From 0 to 10. */
  fit_score: number | null;
  findings: FlagFinding[];
  judged_at: string | null;
  standing: Standing;
  /** A role with a reason is closed. */
  closed_reason: CloseReason | null;
  /** The day it was saved. */
  first_seen_on: string;
  next_action: string | null;
  next_action_due: string | null;
}

export interface JobRole extends ListedRole {
  company: { unread: string | null };
  url: string | null;
  description_md: string | null;
  not_found: JobFlag[];
  /** What could not be read when the role was judged. */
  unread: string | null;
  assessment: RoleAssessment | null;
  stage: Stage | null;
  stage_changed_at: string | null;
  pass_reason: string | null;
  applied_on: string | null;
  /** Starts with hours and minutes. */
  next_action_time: string | null;
  done_available: boolean;
  notes: string;
  application: JobApplication | null;
  files: RoleFile[];
  events: JobEvent[];
}

export interface RoleAssessment {
  summary: string;
  why_good: string | null;
  why_bad: string | null;
  concerns: string | null;
  details_md: string | null;
  questions_md: string | null;
  score_breakdown: Record<string, string | number> | null;
  assessed_at: string;
  assessed_by: string;
}

export interface JobEvent {
  uuid: string;
  /** A key of `jobEventLabels`, or a kind that only the server creates, such as "stage". */
  kind: string;
  at: string;
  body: string;
  round: number | null;
  scheduled_at: string | null;
  with_whom: string | null;
  undone: boolean;
  to_stage: Stage | null;
}

export interface ApplicationTexts {
  /** "ats" is the employer's own form. */
  channel: 'email' | 'ats' | null;
  email_address: string | null;
  email_subject: string | null;
  /** The text of the e-mail. */
  materials_md: string | null;
  form_url: string | null;
  questions: ApplicationQuestion[];
}

export interface ApplicationQuestion {
  label: string;
  answer: string;
  optional: boolean;
  character_limit: number | null;
}

export interface JobApplication extends ApplicationTexts {
  sent: SentApplication | null;
}

export interface SentApplication extends ApplicationTexts {
  sent_at: string;
  /** "you", or any other value for the assistant. */
  sent_by: string;
  cv: RoleFile | null;
}

export interface RoleFile {
  uuid: string;
  /** The id in the chat's files; empty while it is on its way there. */
  file_id: string;
  file?: File;
  name: string;
  made_by: 'ostrel' | 'you';
  created_at: string;
  /** What was changed for this role. */
  tailoring: string[];
}

export interface JobFlag {
  uuid: string;
  name: string;
  kind: 'good' | 'issue';
  looks_for: string;
  icon: string;
  colour: number;
  builtin: boolean;
}

export interface FlagFinding {
  flag: JobFlag;
  why: string;
  source: 'company' | 'role';
}

export interface JobRule {
  uuid: string;
  name: string;
  looks_for: string;
  kind: RuleKind;
  caught_count: number;
}

/** A company as it appears in the catalogue. */
export interface ListedCompany {
  uuid: string;
  name: string;
  shelf: CompanyShelf;
  shelf_why: string | null;
  sector: string | null;
  does: string | null;
  summary: string | null;
  place: string | null;
  work_mode: string | null;
  people: string | null;
  money: string | null;
  careers_url: string | null;
  careers_note: string | null;
  careers_checked_on: string | null;
  findings: FlagFinding[];
  job_count: number;
  counts: { to_decide: number };
  /** The rule that it matches. */
  rule: Pick<JobRule, 'uuid' | 'name' | 'kind'> | null;
}

export interface JobCompany extends ListedCompany {
  website: string | null;
  not_found: JobFlag[];
  unread: string | null;
  judged_at: string | null;
  jobs: ListedRole[];
  research_md: string | null;
  notes: string;
}

export type ShelfTotals = Record<CompanyShelf, number>;
export type Facet = 'place' | 'work_mode';

export interface CompanyFilters extends Partial<Record<'shelf' | 'sector' | Facet, string[]>> {
  q?: string;
}

export interface CompaniesPage {
  page: { total: number; page_items: ListedCompany[] };
  totals: ShelfTotals;
  facets: Record<Facet, { value: string; count: number }[]>;
}

/** The response for the first page, with the companies of all pages. */
export interface CompanyCatalogue extends CompaniesPage {
  companies: ListedCompany[];
}

export interface ShelfMoveRequest {
  company_uuids: string[];
  shelf: CompanyShelf;
  /** The rule that is the reason for the move. */
  rule_uuid?: string | undefined;
  why?: string | null | undefined;
}

export interface JobPlace {
  /** That of its row on this page. */
  id?: string | undefined;
  name: string;
  note: string;
}

export interface JobsProfile {
  headline: string;
  summary: string;
  /** In order of preference. */
  places: JobPlace[];
  pay_now: number | null;
  pay_floor: number | null;
  pay_currency: string | null;
  looking: keyof typeof lookingModes;
  about_md: string;
  corrections: { uuid: string; text: string; said_on: string }[];
  /** The chat whose follow-up is the weekly check of the watched companies. */
  watch_chat_session: string | null;
}

export interface JobsOverview {
  /** Counts for the last 30 days. */
  figures: Record<Exclude<Standing, 'passed'> | 'total', number> & { all_closed_passed: boolean };
  today: { due: { job: ListedRole; overdue_days: number }[]; due_more: number };
  /** One group per company, the best fit first. */
  to_decide: { company: { uuid: string; name: string }; roles: ListedRole[] }[];
  to_decide_company_total: number;
  to_decide_role_total: number;
  going_for: ListedRole[];
  companies: ShelfTotals & { all: number };
  profile: JobsProfile;
  not_judged_count: number;
}

/** The lists may have fewer entries than the totals. */
export interface JobsFindResult {
  role_total: number;
  company_total: number;
  companies: {
    company: Pick<ListedCompany, 'uuid' | 'name' | 'does' | 'place'>;
    role_total: number;
    roles: ListedRole[];
  }[];
}

export interface RolesByStanding {
  total: number;
  groups: { standing: Standing; total: number; roles: ListedRole[] }[];
}

export type Standing = keyof typeof standingLabels;
export const standingLabels = {
  to_decide: 'To decide',
  going_for: 'Going for',
  sent: 'Sent',
  in_talks: 'In talks',
  passed: 'Passed',
  closed: 'Closed',
};

export type Stage = keyof typeof jobStageLabels;
export const jobStageLabels = {
  shortlisted: 'Shortlisted',
  applied: 'Applied',
  screening: 'Screening',
  interviewing: 'Interviewing',
  offer: 'Offer',
};
export const jobStageOrder = keysOf(jobStageLabels);

export type CloseReason = keyof typeof closeReasonLabels;
export const closeReasonLabels = {
  dismissed: 'Passed',
  rejected_by_them: 'Not selected',
  withdrew: 'I withdrew',
  declined: 'I declined',
  posting_closed: 'Posting closed',
  accepted: 'Accepted',
};

export const jobEventLabels: Readonly<Record<string, string>> = {
  reply: 'Reply',
  interview: 'Interview',
  follow_up: 'Follow-up',
  offer: 'Offer',
  rejection: 'Rejection',
  note: 'Note',
  outreach: 'Outreach',
  call: 'Call',
};
export const addableEventKinds = ['reply', 'interview', 'follow_up', 'offer', 'rejection', 'note'];

export type RuleKind = keyof typeof ruleKindLabels;
export const ruleKindLabels = {
  never: 'Never',
  not_my_kind: 'Not my kind',
  need_job: 'If I need a job',
};

export const lookingModes = {
  picky: 'Only where I want to be',
  open: 'Open to good roles',
  need_job: 'I need a job soon',
};

/** The five shelves. */
// biome-ignore format: a table.
export const interestLevels = [
  { value: 'undecided', label: 'To look at', meaning: 'Not decided yet', color: 'fgSubtle' },
  { value: 'watch', label: 'Watching', meaning: 'You would apply here', color: 'success' },
  { value: 'good_role', label: 'If a role fits', meaning: 'Interesting; only a role that fits matters', color: 'primary' },
  { value: 'need_job', label: 'If I need a job', meaning: 'Only if you need a job now', color: 'warning' },
  { value: 'not_for_me', label: 'Not for me', meaning: 'Leaves Jobs; a reason is optional', color: 'fgMuted' },
] as const;

export const interestLevelLabel = (shelf: string): string =>
  interestLevels.find(({ value }) => value === shelf)?.label ?? shelf;

/** The label for use within a sentence. */
export const interestLevelPhrase = (shelf: string): string =>
  interestLevelLabel(shelf).replace(/^./, (letter) => letter.toLowerCase());

export const isInterestLevel = (shelf: string | null): shelf is CompanyShelf =>
  interestLevels.some(({ value }) => value === shelf);

export const shelfForRuleKind = (kind: RuleKind): CompanyShelf =>
  kind === 'need_job' ? 'need_job' : 'not_for_me';

/** The newest file is the CV that is sent with the application. */
export const latestFile = (files: readonly RoleFile[]): RoleFile | undefined =>
  newestFirst(files, (file) => file.created_at)[0];

export const httpUrlOrNull = (text: string | null): string | null =>
  text && /^https?:\/\//i.test(text) ? text : null;

/** Days and instants are compared as strings. */
export function newestFirst<T>(items: readonly T[], dateOf: (item: T) => string): T[] {
  return [...items].sort((a, b) => Number(dateOf(a) < dateOf(b)) - Number(dateOf(a) > dateOf(b)));
}

/** The keys of one of the tables above, in their order. */
export function keysOf<Key extends string>(table: Record<Key, unknown>): Key[] {
  return Object.keys(table) as Key[];
}
