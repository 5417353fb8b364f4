/** The records of Issues, as the server names them. */

export const issuePriorities = ['urgent', 'high', 'medium', 'low'] as const;
export type IssuePriority = (typeof issuePriorities)[number];

/** A change of an issue always sends all seven fields. */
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
  /** "HOME-12", used in the issue's address. It changes with the project and with the project's key. */
  identifier: string;
  /** The order among issues with the same parent and project, lowest first. */
  rank: number;
  /** Whether it is on the board; otherwise it is in the backlog. */
  staged: boolean;
  created_at: string;
  updated_at: string;
  closed_at: string | null;
  /** The appointment that it was created from. */
  origin_id: number | null;
}

/** Names an issue, also after its identifier has changed. */
export type IssueRef = Pick<Issue, 'id' | 'identifier'>;

export interface IssueWhen {
  scheduled_on: string | null;
  scheduled_time: string | null;
  /** A description of a date that isn't fixed yet. */
  rough_when: string;
  timezone: string;
  reminders: IssueReminder[];
  repeat: IssueRepeat | null;
}

/** It keeps the fields of its earlier kinds; only those of its current kind apply. */
export interface IssueReminder {
  kind: 'saturday_before' | 'hours_before' | 'absolute';
  time?: string | null;
  hours?: number | null;
  at?: string | null;
  /** For a rule, the time that it results in for the current date. Set by the server. */
  resolved_at?: string | null;
}

export interface IssueRepeat {
  unit: 'weeks' | 'months';
  every: number;
}

export type IssueState = 'done' | 'ready' | 'not_ready' | 'cancelled' | 'to_book';

export interface Readiness {
  state: IssueState;
  /** Counts of the things to do before an appointment. */
  before_done: number;
  before_total: number;
  /** The appointment that this is a thing to do for. */
  task_for: { name: string } | null;
}

export type DatedIssue = Readiness &
  Pick<Issue, 'id' | 'identifier' | 'name' | 'scheduled_on' | 'scheduled_time' | 'rough_when'>;

/** An issue as fetched by its own page. Until that has loaded, the page shows the one from the list. */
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
  /** Including archived ones. */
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
  /** The page's title at the time it was linked. */
  title: string;
}

export interface IssueAttachment {
  id: number;
  issue_id: number;
  name: string;
  media_type: string;
  byte_size: number;
  /** While it is on its way to the server. */
  file?: File;
}

export const largestAttachment = 16 * 1024 * 1024;

export interface IssueComment {
  id: number;
  body: string;
  reply_to_id: number | null;
}

export type TaskPhase = 'before' | 'after';

export interface IssueTasks extends Record<TaskPhase, DatedIssue[]> {
  /** The tasks that are linked issues. They are ticked automatically. */
  linked_ids: number[];
}

export type FollowUpKind = 'next_visit' | 'doctor' | 'task';

export interface FollowUp extends Pick<Issue, 'id' | 'identifier' | 'name'> {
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

/** Types named "task", "epic" or "appointment" have a special meaning, whatever their case. */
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

/** The projects offered in a picker: archived ones only if already chosen. */
export const offeredProjects = (projects: readonly IssueProject[], chosenId?: number) =>
  projects.filter(({ id, archived_at }) => !archived_at || id === chosenId);

type Named = Pick<Issue, 'identifier' | 'name'>;

/** "HOME-12 · Paint the hall" */
export const issueLabel = ({ identifier, name }: Named) => `${identifier} · ${name}`;

export const matchesSearch = ({ identifier, name }: Named, search: string) =>
  `${identifier} ${name}`.toLowerCase().includes(search.trim().toLowerCase());
