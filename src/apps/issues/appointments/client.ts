/*
 * Reads and writes the tasks and follow-ups of a visit. Additions still being saved are drawn into
 * the lists that were read, so the code that sends them and the code that draws them must agree on
 * the same URLs. Adding another visit takes several requests, which run as one sender that can be
 * retried.
 */
import { useCallback } from 'react';
import { create, setValues } from '#/api/calls.ts';
import { attempt, drawnAs, listedIn, sender } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { type Addition, type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import { createIssue, issueUrl, resourceQuery, useAddTo, useIssuesSave } from '../client.ts';
import { collectionQuery, issuesUrl } from '../collections.ts';
import { listPath, useRows } from '../issue/client.ts';
import {
  type FollowUp,
  type FollowUpKind,
  type Issue,
  type IssueTasks,
  issueWriteBody,
  type NewIssue,
  type TaskPhase,
} from '../records.ts';
import { issueWithId } from '../tree.ts';
import { appointmentWhen } from '../when/reminders.ts';

const tasksPath = ({ id }: Issue) => serverPath`issues/${id}/tasks`;

/** A new thing to do, an existing issue, or another visit, which is created first. */
export type NewTask =
  | { name: string; phase: TaskPhase; scheduled_on: string | null }
  | { target_id: number }
  | NewIssue;

/** What is added shows at the press. */
export function useVisitTasks(visit: Issue, issues: Issue[]) {
  const path = tasksPath(visit);
  const at = issuesUrl(path);
  const draw = useCallback(
    (read: IssueTasks, { added, changed }: OnTheirWay): IssueTasks => {
      // Tasks already read come first, with their pending changes applied, and those for which no
      // task results are dropped. Pending additions follow. They are found under the URL of the
      // list plus the phase, such as ".../tasks/before", which must match the one used when
      // adding.
      const withNew = (phase: TaskPhase) => [
        ...read[phase].flatMap((task) => changed(task, issueUrl(task)) ?? []),
        ...added<NewTask>(`${at}/${phase}`, read[phase]).flatMap(({ numericId: id, values }) => {
          if (!('target_id' in values)) return { ...newTask, ...values, id };
          const issue = issueWithId(values.target_id, issues);
          // An issue that has already arrived in the list isn't drawn a second time while its
          // addition is still pending. The emptied identifier keeps the drawn row inert, although
          // the issue itself has one.
          const isThere = read[phase].some((task) => task.id === values.target_id);
          return issue && !isThere ? { ...newTask, ...issue, identifier: '' } : [];
        }),
      ];
      return { ...read, before: withNew('before'), after: withNew('after') };
    },
    [at, issues],
  );
  return useAsLeft(resourceQuery<IssueTasks>(path), draw, at);
}

/**
 * Fills the fields that an addition doesn't have, so it can be drawn like a task from the server.
 * The values of the addition are spread over these and win.
 */
const newTask = {
  identifier: '',
  scheduled_on: null,
  scheduled_time: null,
  rough_when: '',
  state: 'ready',
  before_done: 0,
  before_total: 0,
  task_for: null,
} as const;

export const useAddTask = (visit: Issue, options: SaveOptions<NewTask>) => {
  const url = issuesUrl(tasksPath(visit));
  const callOf = (data: NewTask) => {
    // The three shapes are told apart by their fields: `target_id` marks an existing issue,
    // `project_id` another visit, and the rest are new things to do.
    if ('target_id' in data) {
      const call = { ...setValues('POST', url, data), about: `${url} ${data.target_id}` };
      return listedIn(resourceQuery(tasksPath(visit)), call, 'before');
    }
    // Another visit is an issue in its own right, so it is listed in the collection of issues and
    // not in these tasks.
    if ('project_id' in data) return listedIn(collectionQuery(), addVisit({ url, data }));
    const { name, phase, scheduled_on } = data;
    const shown = { name, scheduled_on };
    const call = create({ url, data, listed: { url, part: phase }, shown });
    return listedIn(resourceQuery(tasksPath(visit)), call);
  };
  return useIssuesSave((data: NewTask) => {
    // Only a new thing to do names its phase. Linked issues and other visits are drawn among the
    // things to do before.
    const phase = 'phase' in data ? data.phase : 'before';
    return drawnAs<unknown>(callOf(data), `${url}/${phase}`, data);
  }, options);
};

const addVisit = sender(
  'issues/add-visit',
  async ({ url, data }: { url: string; data: NewIssue }, memory, once) => {
    // The creation is a remembered step, so a retry after a failed link uses the visit that exists
    // instead of creating a second one.
    const visit = await once('visit', () => createIssue(data, memory));
    // The form may have been changed after the visit was created.
    const path = issuesUrl(serverPath`issues/${visit.id}`);
    // A missing date becomes null, so that it compares equal to a visit without a date and causes
    // no needless request.
    const { name, scheduled_on = null } = data;
    if (name !== visit.name) {
      await attempt(memory, { url: path, method: 'PUT', data: issueWriteBody(data) });
      visit.name = name;
    }
    // If the visit was created for 9 March and the form now says 12 March, the new date is saved
    // here first. The other values of its schedule are sent along unchanged.
    if (scheduled_on !== visit.scheduled_on) {
      const when = { ...appointmentWhen(visit), scheduled_on };
      await attempt(memory, { url: `${path}/when`, method: 'PUT', data: when });
      visit.scheduled_on = scheduled_on;
    }
    // Linking comes last, once the visit has an id and matches the form.
    return attempt(memory, { url, method: 'POST', data: { target_id: visit.id } });
  },
);

interface NewFollowUp {
  kind: FollowUpKind;
  name: string;
}

export const useFollowUps = (visit: Issue) => useRows(visit, 'followups', newFollowUp);

/**
 * Gives a pending follow-up the kind it will be listed under. Without this change an item for the
 * next visit would keep "next_visit", which the section filters out, and would stay invisible
 * while it is saved.
 */
const newFollowUp = ({ numericId: id, values }: Addition<NewFollowUp>): FollowUp => {
  const origin_kind = values.kind === 'next_visit' ? 'next_visit_item' : values.kind;
  return { id, identifier: '', name: values.name, origin_kind };
};

export const useAddFollowUp = (visit: Issue, options: SaveOptions<NewFollowUp>) =>
  useAddTo<NewFollowUp>(listPath(visit, 'followups'), options);
