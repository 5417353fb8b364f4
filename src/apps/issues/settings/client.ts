import { useWrite } from '#/api/appData.ts';
import { serverPath } from '#/api/serverPath.ts';
import { issuesWrite, sendIssues, useIssuesWrite } from '../client.ts';
import type { IssueProject, IssueType } from '../records.ts';

export interface TypeBody {
  name: string;
  icon: string;
  color: number;
  description_template: string;
}

export interface ProjectBody {
  name: string;
  /** Without it the server keeps the key, or chooses one. */
  key?: string;
  icon: string | null;
  color: number | null;
}

const typePath = ({ id }: IssueType) => serverPath`issue-types/${id}`;
const projectPath = ({ id }: IssueProject) => serverPath`projects/${id}`;

export const useSaveType = (type: IssueType | undefined) =>
  useIssuesWrite<TypeBody>(type ? typePath(type) : 'issue-types/', type ? 'PUT' : 'POST');

export const useDeleteType = (type: IssueType) => useIssuesWrite(typePath(type), 'DELETE');

export const useSaveProject = (project: IssueProject | undefined) =>
  useIssuesWrite<ProjectBody>(
    project ? projectPath(project) : 'projects/',
    project ? 'PUT' : 'POST',
  );

export const useDeleteProject = (project: IssueProject) =>
  useIssuesWrite(projectPath(project), 'DELETE');

export function useArchiveProject(project: IssueProject, onDone: (saved: IssueProject) => void) {
  const path = serverPath`projects/${project.id}/archive`;
  return useWrite((body: { archived: boolean }) => sendIssues<IssueProject>(path, 'POST', body), {
    ...issuesWrite(path),
    // By the time of "Undo" its row has moved into the archive.
    failedAfterLeaving: ({ archived }) => ({
      message: `Could not ${archived ? 'archive' : 'restore'} ${project.name}.`,
    }),
    onSaved: (_sent, saved) => onDone(saved),
  });
}
