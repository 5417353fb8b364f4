/*
 * Keeps the rules for what issues are filed under: their projects, statuses and types. Statuses
 * are fixed in code, while projects and types are stored for each user. A project's key and its
 * counter `last_number` together make the identifiers of its issues, so changing a key also
 * rewrites the issues already saved. The types live in one record that is written as a whole, and
 * until the first change the built-in list stands in for it. Projects and types can be deleted
 * only when no issue uses them.
 */
import type { IssueProject, IssueStatus, IssueType } from '#/apps/issues/records.ts';
import { found, Refusal } from '../family.ts';
import type { ProjectForm, TypeForm } from './bodies.ts';
import type { StoredProject, Tracker } from './stored.ts';

/**
 * Saved issues hold these numbers in `status_id`, so a changed number would give existing issues
 * another status.
 */
export const statusIds = { toDo: 1, inProgress: 2, done: 3, cancelled: 4 } as const;

export const statuses: IssueStatus[] = [
  { id: statusIds.toDo, title: 'To do' },
  { id: statusIds.inProgress, title: 'In progress' },
  { id: statusIds.done, title: 'Done' },
  { id: statusIds.cancelled, title: 'Cancelled' },
];

export function saveProject(tracker: Tracker, form: ProjectForm, old?: StoredProject) {
  // Leaves out the project being edited, so that it may keep its own key. For a new project
  // nothing is left out.
  const others = tracker.projects.list().filter(({ id }) => id !== old?.id);
  const key = form.key ?? old?.key ?? freeKey(form.name, others);
  if (others.some((other) => other.key === key)) {
    throw new Refusal(409, `Another project has the key ${key}.`);
  }
  // A new project starts at 0, so its first issue gets number 1. When editing, the counter is
  // written back from `old`, which must therefore be the current record, or numbers could be given
  // out twice.
  const base = old ?? { id: tracker.projects.nextId(), archived_at: null, last_number: 0 };
  // With a change from FLAT to HOME, FLAT-12 becomes HOME-12. The number stays, and only the first
  // match is replaced, which is the key at the start.
  if (old && old.key !== key) {
    for (const issue of tracker.issues.list()) {
      if (issue.project_id !== old.id) continue;
      tracker.issues.save(issue.id, {
        ...issue,
        identifier: issue.identifier.replace(old.key, key),
      });
    }
  }
  // The key comes last because the form may have none, and the one chosen above must win.
  return tracker.projects.save(base.id, { ...base, ...form, key });
}

function freeKey(name: string, others: IssueProject[]): string {
  // NFD separates an accent from its letter and the filter then drops it, so 'Café 7' gives CAFE7
  // and, after the cut to four, CAFE.
  const letters = name
    .normalize('NFD')
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '');
  const start = letters.length < 2 ? 'PRJ' : letters.slice(0, 4);
  // If CAFE is taken, the next tries are CAFE2 and CAFE3. The loop ends because there are only so
  // many other projects.
  for (let count = 1; ; count += 1) {
    const key = count === 1 ? start : `${start}${count}`;
    if (!others.some((other) => other.key === key)) return key;
  }
}

export function archiveProject(tracker: Tracker, project: StoredProject, archived: boolean) {
  // Archiving twice keeps the first time; restoring clears it.
  const archived_at = archived ? (project.archived_at ?? tracker.now()) : null;
  return tracker.projects.save(project.id, { ...project, archived_at });
}

export function deleteProject(tracker: Tracker, project: StoredProject): void {
  if (tracker.issues.list().some((issue) => issue.project_id === project.id)) {
    throw new Refusal(409, 'This project still has issues. Move or delete them first.');
  }
  tracker.projects.remove(project.id);
}

/** Numbers are never reused, so that an old link never opens another issue. */
export function nextIdentifier(tracker: Tracker, projectId: number): string {
  // Reads the project afresh, so the count is right even when the caller holds an older copy. The
  // new number is saved before it is handed out.
  const project = found(tracker.projects.get(projectId), 'Project');
  const last_number = project.last_number + 1;
  tracker.projects.save(project.id, { ...project, last_number });
  return `${project.key}-${last_number}`;
}

const firstTypes: IssueType[] = [
  { id: 1, name: 'Task', ui: { icon: 'icon:square-check', color: 6 }, description_template: '' },
  {
    id: 2,
    name: 'Epic',
    ui: { icon: 'icon:layers', color: 0 },
    description_template: '# Why\n\n# Done when\n',
  },
  {
    id: 3,
    name: 'Appointment',
    ui: { icon: 'icon:calendar', color: 2 },
    description_template: 'Place: \nPhone: \nCall hours: \n',
  },
];

/**
 * The ids above run from 1 without a gap, so the length of the list is also the last id used.
 */
const storedTypes = (tracker: Tracker) =>
  tracker.types.get('all') ?? { list: firstTypes, last_id: firstTypes.length };

export const issueTypes = (tracker: Tracker): IssueType[] => storedTypes(tracker).list;

export const issueType = (tracker: Tracker, id: number): IssueType =>
  found(
    issueTypes(tracker).find((type) => type.id === id),
    'Issue type',
  );

export function saveType(tracker: Tracker, form: TypeForm, old?: IssueType): IssueType {
  const { list, last_id } = storedTypes(tracker);
  const { icon, color, ...texts } = form;
  // The form is flat, but a type keeps icon and colour under `ui`. The first type that a user adds
  // gets id 4.
  const type = { id: old?.id ?? last_id + 1, ...texts, ui: { icon, color } };
  // `last_id` never goes down. Once type 4 is deleted, the next one is 5, so no new type takes
  // over an old id.
  tracker.types.save('all', {
    list: old ? list.map((other) => (other.id === old.id ? type : other)) : [...list, type],
    last_id: Math.max(last_id, type.id),
  });
  return type;
}

export function deleteType(tracker: Tracker, type: IssueType): void {
  if (tracker.issues.list().some((issue) => issue.issue_type_id === type.id)) {
    throw new Refusal(409, 'This type is in use. Give its issues another type first.');
  }
  const { list, last_id } = storedTypes(tracker);
  tracker.types.save('all', { list: list.filter(({ id }) => id !== type.id), last_id });
}
