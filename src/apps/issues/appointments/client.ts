import { serverPath } from '#/api/serverPath.ts';
import { useAddTo, useIssuesResource } from '../client.ts';
import type { FollowUp, FollowUpKind, Issue, IssueTasks, TaskPhase } from '../records.ts';

const tasksPath = ({ id }: Issue) => serverPath`issues/${id}/tasks`;
const followUpsPath = ({ id }: Issue) => serverPath`issues/${id}/followups`;

/** Either a new thing to do, or an existing issue. */
type NewTask =
  { name: string; phase: TaskPhase; scheduled_on: string | null } | { target_id: number };

export const useVisitTasks = (visit: Issue) => useIssuesResource<IssueTasks>(tasksPath(visit));

export const useAddTask = (visit: Issue, onSaved: () => void) =>
  useAddTo(
    tasksPath(visit),
    ({ before, after }: IssueTasks, task: NewTask) =>
      [...before, ...after].filter((one) =>
        'name' in task ? one.name === task.name : one.id === task.target_id,
      ),
    { onSaved },
  );

export const useFollowUps = (visit: Issue) => useIssuesResource<FollowUp[]>(followUpsPath(visit));

interface NewFollowUp {
  kind: FollowUpKind;
  name: string;
}

export const useAddFollowUp = (visit: Issue, onSaved: () => void) =>
  useAddTo(
    followUpsPath(visit),
    (followUps: FollowUp[], { name }: NewFollowUp) =>
      followUps.filter((one) => one.name === name).map(({ identifier }) => ({ id: identifier })),
    { onSaved },
  );
