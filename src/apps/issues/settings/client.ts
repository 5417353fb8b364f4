/*
 * Builds the requests that create, change, archive and delete issue types and projects, and wraps
 * them in hooks for the settings screens. A change goes through a record sender, which can also
 * read the current fields in the same shape as the form's. Creating, archiving and changing a type
 * also pass along the values to draw for the record. Project saves and both kinds of deletion
 * share one scope.
 */
import { create, fieldsAt, recordSender, setValues } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { drawnAs, listedIn, setting } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import { normalizeIconReference } from '#/ui/icons/iconReference.ts';
import { paletteIndex } from '#/ui/icons/palette.ts';
import { changesScope, useIssuesSave, useRemove } from '../client.ts';
import { issuesUrl, setupQuery } from '../collections.ts';
import type { IssueProject, IssueType } from '../records.ts';

/**
 * The request is flat, whereas a type record keeps its icon and color under `ui`.
 */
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
  /**
   * Unlike a type, a project may have no icon and no color of its own, which is null here.
   */
  icon: string | null;
  color: number | null;
}

/**
 * Only the id is needed, so both a whole record and an edit with an id fit. Projects fit too, as
 * their id has the same shape.
 */
type Id = Pick<IssueType, 'id'>;
const typePath = ({ id }: Id) => serverPath`issue-types/${id}`;
const projectPath = ({ id }: Id) => serverPath`projects/${id}`;

/** The editable fields of a type. */
export const typeBody = ({ name, ui, description_template }: IssueType): TypeBody => ({
  name,
  icon: normalizeIconReference(ui.icon) ?? 'icon:circle',
  color: ui.color,
  description_template,
});

/** The editable fields of a project. */
export const projectBody = ({ name, key, icon, color }: IssueProject): ProjectBody => ({
  name,
  key,
  icon: normalizeIconReference(icon),
  color: paletteIndex(color),
});

const changeType = recordSender(
  'issues/change-type',
  ({ id }: Edit<TypeBody> & Id) => ({
    // The type is picked by id from the whole list, then reduced by `typeBody` so that it can be
    // compared with both sides of the edit.
    read: () => fieldsAt({ read: issuesUrl('issue-types/'), id }, typeBody),
    put: (data) => ({ url: issuesUrl(typePath({ id })), method: 'PUT', data }),
    texts: ['description_template'],
  }),
  { aboutOf: (type) => issuesUrl(typePath(type)) },
);

const changeProject = recordSender(
  'issues/change-project',
  ({ id }: Edit<ProjectBody> & Id) => ({
    // Archived projects can be renamed too, so the list that is read has to include them.
    read: () => fieldsAt({ read: issuesUrl('projects/?include_archived=true'), id }, projectBody),
    put: (data) => ({ url: issuesUrl(projectPath({ id })), method: 'PUT', data }),
  }),
  { aboutOf: (project) => issuesUrl(projectPath(project)) },
);

/** Without a type, it creates one. */
export const useSaveType = (type: IssueType | undefined, options: SaveOptions<Edit<TypeBody>>) =>
  useIssuesSave((edit: Edit<TypeBody>) => {
    // The drawn values must look like a record, not like the request: icon "icon:circle" and color
    // 3 move into `ui: { icon, color }`, and the other fields stay at the top.
    const { icon, color, ...others } = edit.to;
    const shown = { ...others, ui: { icon, color } };
    if (!type) return createIn('issue-types', 'issueTypes', edit.to, shown);
    const call = changeType({ id: type.id, ...edit });
    return drawnAs(call, call.about, shown);
  }, options);

/**
 * A new project is drawn with an empty key unless one was typed, and with a null `archived_at`,
 * which puts it among the projects that are not archived. The options are spread last, so a scope
 * given by the caller would win.
 */
export const useSaveProject = (
  project: IssueProject | undefined,
  options: SaveOptions<Edit<ProjectBody>>,
) =>
  useIssuesSave(
    (edit: Edit<ProjectBody>) =>
      project
        ? changeProject({ id: project.id, ...edit })
        : createIn('projects', 'projects', edit.to, { key: '', ...edit.to, archived_at: null }),
    // Another project may have given up its key before.
    { scope: changesScope, ...options },
  );

/**
 * `path` is the segment in the address and `part` the name of the list in the setup data. They
 * differ for types: "issue-types" and "issueTypes".
 */
function createIn(
  path: 'issue-types' | 'projects',
  part: 'issueTypes' | 'projects',
  data: object,
  shown: object,
) {
  const changedBy = `PUT /api/v1/issues/api/${path}/{id}`;
  const call = create({ url: issuesUrl(`${path}/`), data, changedBy });
  return drawnAs(listedIn(setupQuery(), call, part), issuesUrl(path), shown);
}

/** Only what no issue uses can be deleted: their changes come first. */
const afterChanges = { scope: changesScope };

export const useDeleteType = (type: IssueType) => useRemove(typePath(type), afterChanges);

export const useDeleteProject = (project: IssueProject) =>
  useRemove(projectPath(project), afterChanges);

/**
 * One address serves both directions, and `archived` in the data tells them apart.
 */
export const useArchiveProject = (project: IssueProject, onSaved: (saved: IssueProject) => void) =>
  useIssuesSave(
    (data: { archived: boolean }) => {
      const about = issuesUrl(projectPath(project));
      const archiving = setValues<IssueProject>('POST', `${about}/archive`, data);
      // The settings page only tests whether this is set, so the device's clock is good enough for
      // moving the row to the other list.
      const drawn = { archived_at: data.archived ? new Date().toISOString() : null };
      return drawnAs(setting({ ...archiving, about }, ['archived']), about, drawn);
    },
    {
      // Its row has moved to the other list by then, or is back.
      source: `${issuesUrl(projectPath(project))} archived`,
      ifFailed: ({ archived }) => `Could not ${archived ? 'archive' : 'restore'} ${project.name}.`,
      onSaved: (_sent, saved) => onSaved(saved),
    },
  );
