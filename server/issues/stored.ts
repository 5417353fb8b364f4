import type {
  Issue,
  IssueActivity,
  IssueAttachment,
  IssueComment,
  IssueNoteLink,
  IssueProject,
  IssueRelation,
  IssueType,
  TaskPhase,
} from '#/apps/issues/records.ts';
import type { Services } from '../family.ts';

export interface StoredIssue extends Issue {
  /** How it was created from the visit with the id `origin_id`. */
  origin_kind?: string;
  /** Marks the issue as a thing to do for this visit. */
  task?: { visit_id: number; phase: TaskPhase };
  /** The issues that must be done before this visit. */
  linked_ids?: number[];
  /** The next visit or repetition. */
  next_id?: number;
}

export type StoredProject = IssueProject & { last_number: number };
export type StoredActivity = Omit<IssueActivity, 'issue'> & OfIssue;
export type StoredLink = Pick<IssueRelation, 'id' | 'relation'> & OfIssue & { target_id: number };

interface OfIssue {
  issue_id: number;
}

/** A user's issues, passed to every rule of this family. */
export type Tracker = ReturnType<typeof openTracker>;

export function openTracker({ store, now, zone }: Services, userId: string) {
  return {
    store,
    userId,
    zone,
    now: () => now().toISOString(),
    projects: store.records<StoredProject>('issue-projects', userId),
    /** One record, so that users with the default types need none. */
    types: store.records<{ list: IssueType[]; last_id: number }>('issue-types', userId),
    issues: store.records<StoredIssue>('issues', userId),
    activity: store.records<StoredActivity>('issue-activity', userId),
    links: store.records<StoredLink>('issue-links', userId),
    noteLinks: store.records<IssueNoteLink & OfIssue>('issue-note-links', userId),
    comments: store.records<IssueComment & OfIssue>('issue-comments', userId),
    attachments: store.records<IssueAttachment>('issue-attachments', userId),
  };
}

export const ofIssue = <T extends OfIssue>(records: { list(): T[] }, issue: Issue): T[] =>
  records.list().filter((record) => record.issue_id === issue.id);

export const attachmentFile = ({ userId }: Tracker, id: number) => `issues/${userId}/${id}`;
