import { useWrite } from '#/api/appData.ts';
import { madeIn } from '#/api/lostAnswers.ts';
import { type Edit, onNewest } from '#/api/newest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { normalizeIconReference } from '#/ui/icons/iconReference.ts';
import { paletteIndex } from '#/ui/icons/palette.ts';
import { issuesWrite, sendIssues, useIssuesWrite } from '../client.ts';
import { readSetup, setupQuery } from '../collections.ts';
import type { IssueProject, IssueSetup, IssueType } from '../records.ts';

export interface TypeBody {
  name: string;
  icon: string;
  color: number;
  description_template: string;
}

export interface ProjectBody {
  name: string;
  /** If omitted, the server keeps the current key, or chooses one. */
  key?: string;
  icon: string | null;
  color: number | null;
}

const typePath = ({ id }: IssueType) => serverPath`issue-types/${id}`;
const projectPath = ({ id }: IssueProject) => serverPath`projects/${id}`;

/** The editable fields of a type. */
export const typeBody = ({ name, ui, description_template }: IssueType): TypeBody => ({
  name,
  icon: normalizeIconReference(ui.icon) ?? 'icon:circle',
  color: ui.color,
  description_template,
});

export const useSaveType = (type: IssueType | undefined, onSaved: () => void) =>
  useSaveInSetup(
    {
      path: type ? typePath(type) : 'issue-types/',
      listed: ({ issueTypes }) => issueTypes,
      bodyOf: typeBody,
      texts: ['description_template'],
    },
    type,
    onSaved,
  );

export const useDeleteType = (type: IssueType) => useIssuesWrite(typePath(type), 'DELETE');

/** The editable fields of a project. */
export const projectBody = ({ name, key, icon, color }: IssueProject): ProjectBody => ({
  name,
  key,
  icon: normalizeIconReference(icon),
  color: paletteIndex(color),
});

export const useSaveProject = (project: IssueProject | undefined, onSaved: () => void) =>
  useSaveInSetup(
    {
      path: project ? projectPath(project) : 'projects/',
      listed: ({ projects }) => projects,
      bodyOf: projectBody,
    },
    project,
    onSaved,
  );

export const useDeleteProject = (project: IssueProject) =>
  useIssuesWrite(projectPath(project), 'DELETE');

interface Kind<One, Body> {
  path: string;
  listed: (setup: IssueSetup) => readonly One[];
  bodyOf: (one: One) => Body;
  texts?: (keyof Body)[];
}

/** Applies the edit to the latest version of the given record, or creates a new one. */
function useSaveInSetup<
  One extends Pick<IssueProject, 'id' | 'name'>,
  Body extends Pick<IssueProject, 'name'>,
>({ path, listed, bodyOf, texts }: Kind<One, Body>, one: One | undefined, onSaved: () => void) {
  const create = ({ to }: Edit<Body>) => sendIssues(path, 'POST', to);
  const change = onNewest<Body, unknown>({
    read: async () => {
      const newest = listed(await readSetup()).find(({ id }) => id === one?.id);
      if (!newest) throw new Error('This was deleted somewhere else.');
      return bodyOf(newest);
    },
    put: (body) => sendIssues(path, 'PUT', body),
    ...(texts && { texts }),
  });
  return useWrite<Edit<Body>>(one ? change : create, {
    ...issuesWrite(path),
    ...(!one && {
      madeIn: madeIn(setupQuery(), (setup, { to }) =>
        listed(setup).filter(({ name }) => name === to.name),
      ),
    }),
    onSaved,
  });
}

export function useArchiveProject(project: IssueProject, onDone: (saved: IssueProject) => void) {
  const path = serverPath`projects/${project.id}/archive`;
  return useWrite((body: { archived: boolean }) => sendIssues<IssueProject>(path, 'POST', body), {
    ...issuesWrite(path),
    // By the time "Undo" is pressed, its row is in the archive.
    failedAfterLeaving: ({ archived }) => ({
      message: `Could not ${archived ? 'archive' : 'restore'} ${project.name}.`,
    }),
    onSaved: (_sent, saved) => onDone(saved),
  });
}
