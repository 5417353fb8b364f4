import { serverPath } from '#/api/serverPath.ts';
import { useIssuesResource, useIssuesWrite } from '../client.ts';
import type { FollowUp, FollowUpKind, Issue, IssueTasks, TaskPhase } from '../records.ts';

const tasksPath = ({ id }: Issue) => serverPath`issues/${id}/tasks`;
const followUpsPath = ({ id }: Issue) => serverPath`issues/${id}/followups`;

/** A new thing to do, or an issue that there is already. */
type NewTask =
  { name: string; phase: TaskPhase; scheduled_on: string | null } | { target_id: number };

export const useVisitTasks = (visit: Issue) => useIssuesResource<IssueTasks>(tasksPath(visit));

export const useAddTask = (visit: Issue, onDone: () => void) =>
  useIssuesWrite<NewTask>(tasksPath(visit), 'POST', onDone);

export const useFollowUps = (visit: Issue) => useIssuesResource<FollowUp[]>(followUpsPath(visit));

export const useAddFollowUp = (visit: Issue) =>
  useIssuesWrite<{ kind: FollowUpKind; name: string }>(followUpsPath(visit), 'POST');
