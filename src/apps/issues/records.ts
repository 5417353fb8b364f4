/** The records of Issues, as the server names them. */

export const issuePriorities = ['urgent', 'high', 'medium', 'low'] as const;
export type IssuePriority = (typeof issuePriorities)[number];

/** What a change of an issue sends: always all seven. */
export interface IssueFields {
  name: string;
  description: string;
  priority: IssuePriority;
  project_id: number;
  status_id: number;
  parent_id: number | null;
  issue_type_id: number | null;
}

export interface Issue extends IssueFields, IssueWhen {
  id: number;
  /** "HOME-12", the issue's address. It changes with the project and the project's key. */
  identifier: string;
  /** The order among issues of the same parent and project, lowest first. */
  rank: number;
  /** On the board; otherwise in the backlog. */
  staged: boolean;
  created_at: string;
  updated_at: string;
  closed_at: string | null;
  /** The visit that it was made from. */
  origin_id: number | null;
}

export interface IssueWhen {
  scheduled_on: string | null;
  scheduled_time: string | null;
  /** A date that is not fixed yet, in words. */
  rough_when: string;
  timezone: string;
  reminders: IssueReminder[];
  repeat: IssueRepeat | null;
}

/** It keeps the fields of its earlier kinds; only those of its own count. */
export interface IssueReminder {
  kind: 'saturday_before' | 'hours_before' | 'absolute';
  time?: string | null;
  hours?: number | null;
  at?: string | null;
  /** When a rule falls for the present date; the server says so. */
  resolved_at?: string | null;
}

export interface IssueRepeat {
  unit: 'weeks' | 'months';
  every: number;
}

export type IssueState = 'done' | 'ready' | 'not_ready' | 'cancelled' | 'to_book';

export interface Readiness {
  state: IssueState;
  /** Of the things to do before a visit. */
  before_done: number;
  before_total: number;
  /** The visit for which this is a thing to do. */
  task_for: { name: string } | null;
}

export type DatedIssue = Readiness &
  Pick<Issue, 'id' | 'identifier' | 'name' | 'scheduled_on' | 'scheduled_time' | 'rough_when'>;

/** An issue as its own page reads it; until then the page shows the one from the list. */
export type ShownIssue = Issue & Partial<Readiness>;

export interface IssueStatus {
  id: number;
  title: string;
}

export interface IssueProject {
  id: number;
  name: string;
  key: string;
  icon: string | null;
  color: string | number | null;
  archived_at: string | null;
}

export interface IssueType {
  id: number;
  name: string;
  ui: { icon: string; color: number };
  description_template: string;
}

export interface IssueSetup {
  /** The archived ones too. */
  projects: IssueProject[];
  statuses: IssueStatus[];
  issueTypes: IssueType[];
}

export interface IssueActivity {
  id: number;
  kind: string;
  details: {
    from?: string | null;
    to?: string | null;
    name?: string;
    identifier?: string;
    excerpt?: string;
    relation?: string;
    direction?: string;
    title?: string;
    comment_id?: number;
    attachment_id?: number;
  };
  created_at: string;
  issue: { identifier: string; title: string; issue_type_id: number | null };
}

export interface DayCount {
  date: string;
  count: number;
}

export interface IssuesOverview {
  weekly_done: DayCount[];
  daily_activity: DayCount[];
}

export interface IssueRelation {
  id: number;
  relation: 'related' | 'depends_on';
  /** "incoming": the other issue depends on this one. */
  direction: string;
  other: { identifier: string; title: string; issue_type_id: number | null; status_id: number };
}

export interface IssueNoteLink {
  id: number;
  note_id: string;
  /** The page's title when it was linked. */
  title: string;
}

export interface IssueAttachment {
  id: number;
  issue_id: number;
  name: string;
  media_type: string;
  byte_size: number;
}

export const largestAttachment = 16 * 1024 * 1024;

export interface IssueComment {
  id: number;
  body: string;
  reply_to_id: number | null;
}

export type TaskPhase = 'before' | 'after';

export interface IssueTasks extends Record<TaskPhase, DatedIssue[]> {
  /** The tasks that are issues in their own right, and tick themselves. */
  linked_ids: number[];
}

export type FollowUpKind = 'next_visit' | 'doctor' | 'task';

export interface FollowUp extends Pick<Issue, 'identifier' | 'name'> {
  origin_kind: string;
}

export type NewIssue = IssueFields &
  Partial<Pick<Issue, 'staged' | 'scheduled_on' | 'scheduled_time' | 'rough_when' | 'timezone'>>;

export function issueWriteBody(issue: IssueFields, patch?: Partial<IssueFields>): IssueFields {
  const { name, description, priority, project_id, status_id, parent_id, issue_type_id } = issue;
  return { name, description, priority, project_id, status_id, parent_id, issue_type_id, ...patch };
}

export const statusTitled = (title: string, statuses: readonly IssueStatus[]) =>
  statuses.find((status) => status.title === title);

export const newIssueStatus = (statuses: readonly IssueStatus[]) =>
  statusTitled('To do', statuses) ?? statuses[0];

/** "task", "epic" and "appointment" mean something, however the user writes them. */
export const typeNamed = (name: string, types: readonly IssueType[]) =>
  types.find((type) => type.name.toLowerCase() === name);

export const defaultIssueTypeId = (types: readonly IssueType[]): number | null =>
  (typeNamed('task', types) ?? types[0])?.id ?? null;

export const issueTypeOf = (
  issue: Pick<Issue, 'issue_type_id'>,
  types: readonly IssueType[],
): IssueType | undefined => types.find((type) => type.id === issue.issue_type_id);

export const isAppointment = (issue: Pick<Issue, 'issue_type_id'>, types: readonly IssueType[]) =>
  issueTypeOf(issue, types)?.name.toLowerCase() === 'appointment';

/** Those that a picker offers: the archived ones are left out, unless one is already chosen. */
export const offeredProjects = (projects: readonly IssueProject[], chosenId?: number) =>
  projects.filter(({ id, archived_at }) => !archived_at || id === chosenId);

type Named = Pick<Issue, 'identifier' | 'name'>;

/** "HOME-12 · Paint the hall" */
export const issueLabel = ({ identifier, name }: Named) => `${identifier} · ${name}`;

export const matchesSearch = ({ identifier, name }: Named, search: string) =>
  `${identifier} ${name}`.toLowerCase().includes(search.toLowerCase());
