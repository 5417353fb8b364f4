import { create, setValues } from '#/api/calls.ts';
import { attempt, listedIn, sender } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import {
  createIssue,
  resourceQuery,
  useAddTo,
  useIssuesResource,
  useIssuesSave,
} from '../client.ts';
import { collectionQuery, issuesUrl } from '../collections.ts';
import {
  type FollowUp,
  type FollowUpKind,
  type Issue,
  type IssueTasks,
  issueWriteBody,
  type NewIssue,
  type TaskPhase,
} from '../records.ts';
import { appointmentWhen } from '../when/reminders.ts';

const tasksPath = ({ id }: Issue) => serverPath`issues/${id}/tasks`;
const followUpsPath = ({ id }: Issue) => serverPath`issues/${id}/followups`;

/** A new thing to do, an existing issue, or another visit, which is created first. */
type NewTask =
  | { name: string; phase: TaskPhase; scheduled_on: string | null }
  | { target_id: number }
  | NewIssue;

export const useVisitTasks = (visit: Issue) => useIssuesResource<IssueTasks>(tasksPath(visit));

export const useAddTask = (visit: Issue, options: SaveOptions<NewTask>) => {
  const url = issuesUrl(tasksPath(visit));
  return useIssuesSave((data: NewTask) => {
    if ('target_id' in data) {
      const call = setValues('POST', url, data);
      return { ...call, about: `${url} ${data.target_id}` };
    }
    if ('project_id' in data) return listedIn(collectionQuery(), addVisit({ url, data }));
    const { name, phase, scheduled_on } = data;
    const shown = { name, scheduled_on };
    const call = create({ url, data, listed: { url, part: phase }, shown });
    return listedIn(resourceQuery(tasksPath(visit)), call);
  }, options);
};

const addVisit = sender(
  'issues/add-visit',
  async ({ url, data }: { url: string; data: NewIssue }, memory, once) => {
    const visit = await once('visit', () => createIssue(data, memory));
    // The form may have been changed after the visit was created.
    const path = issuesUrl(serverPath`issues/${visit.id}`);
    const { name, scheduled_on = null } = data;
    if (name !== visit.name) {
      await attempt(memory, { url: path, method: 'PUT', data: issueWriteBody(data) });
      visit.name = name;
    }
    if (scheduled_on !== visit.scheduled_on) {
      const when = { ...appointmentWhen(visit), scheduled_on };
      await attempt(memory, { url: `${path}/when`, method: 'PUT', data: when });
      visit.scheduled_on = scheduled_on;
    }
    return attempt(memory, { url, method: 'POST', data: { target_id: visit.id } });
  },
);

export const useFollowUps = (visit: Issue) => useIssuesResource<FollowUp[]>(followUpsPath(visit));

interface NewFollowUp {
  kind: FollowUpKind;
  name: string;
}

export const useAddFollowUp = (visit: Issue, options: SaveOptions<NewFollowUp>) =>
  useAddTo<NewFollowUp>(followUpsPath(visit), options);
