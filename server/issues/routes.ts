/*
 * Maps the HTTP routes of projects, issue types, issues and the sections of an issue's page to the
 * functions that hold their rules. A request is first resolved to its user's tracker and, where
 * the path names one, to an issue of that tracker; then its body is read and handed on. Results
 * are wrapped in `data`, with 201 for something added, while deleting, staging and moving answer
 * 204 without a body. The rules themselves, and the refusals they throw, stay in the modules
 * called here.
 */
import { found, type Request, type Routes, type Services } from '../family.ts';
import { pageOf, readBody, readQuery, readUpload, userOf } from '../requests.ts';
import { activityOf, overviewOf, shownActivity } from './activity.ts';
import * as body from './bodies.ts';
import * as issues from './issues.ts';
import * as sections from './sections.ts';
import * as setup from './setup.ts';
import { attachmentFile, ofIssue, openTracker, type StoredIssue } from './stored.ts';
import * as visits from './visits.ts';

/**
 * A missing parameter becomes an empty string, so lookups always get a string.
 */
const idIn = (c: Request, name = 'id') => c.req.param(name) ?? '';
const done = (c: Request) => c.body(null, 204);

/** What a request refers to: its user's tracker, the issue in its path, the project in its query. */
function readers(services: Services) {
  // The tracker is opened for the user of the request, and the other readers go through it, so an
  // id is only looked up among that user's own records.
  const mine = (c: Request) => openTracker(services, userOf(c));
  const issue = (c: Request) => issues.issueOf(mine(c), idIn(c));
  // Without `project_id` the issues of all projects are meant. The query is text, so the numeric
  // id is turned into text to compare; a project that does not exist gives an empty list, not an
  // error.
  const inProject = (c: Request) => {
    const project = c.req.query('project_id');
    const all = mine(c).issues.list();
    return project ? all.filter(({ project_id }) => String(project_id) === project) : all;
  };
  return { mine, issue, inProject };
}

export const setupRoutes: Routes = (api, services) => {
  const { mine } = readers(services);
  const project = (c: Request) => found(mine(c).projects.get(idIn(c)), 'Project');
  // Types are looked up by number, while the path gives text.
  const type = (c: Request) => setup.issueType(mine(c), Number(idIn(c)));

  api.get('/statuses/', (c) => c.json({ data: setup.statuses }));

  api.get('/projects/', (c) => {
    // Only the exact text "true" includes archived projects; otherwise they are left out.
    const withArchived = c.req.query('include_archived') === 'true';
    const all = mine(c).projects.list();
    return c.json({ data: all.filter(({ archived_at }) => withArchived || !archived_at) });
  });
  api.post('/projects/', async (c) =>
    c.json({ data: setup.saveProject(mine(c), await readBody(c, body.projectForm)) }, 201),
  );
  // The third argument makes this a change of that project; without it, as in the route above, a
  // new one is created. Issue types work the same way.
  api.put('/projects/:id', async (c) =>
    c.json({ data: setup.saveProject(mine(c), await readBody(c, body.projectForm), project(c)) }),
  );
  api.post('/projects/:id/archive', async (c) => {
    const { archived } = await readBody(c, body.archiving);
    return c.json({ data: setup.archiveProject(mine(c), project(c), archived) });
  });
  api.delete('/projects/:id', (c) => {
    setup.deleteProject(mine(c), project(c));
    return done(c);
  });

  api.get('/issue-types/', (c) => c.json({ data: setup.issueTypes(mine(c)) }));
  api.post('/issue-types/', async (c) =>
    c.json({ data: setup.saveType(mine(c), await readBody(c, body.typeForm)) }, 201),
  );
  api.put('/issue-types/:id', async (c) =>
    c.json({ data: setup.saveType(mine(c), await readBody(c, body.typeForm), type(c)) }),
  );
  api.delete('/issue-types/:id', (c) => {
    setup.deleteType(mine(c), type(c));
    return done(c);
  });
};

export const issueRoutes: Routes = (api, services) => {
  const { mine, issue, inProject } = readers(services);
  // For lists that show whether a visit is prepared, which takes the user's other issues into
  // account and so needs the tracker.
  const dated = (c: Request, list: StoredIssue[]) =>
    c.json({ data: visits.withReadiness(mine(c), list) });
  const activity = (c: Request, of: StoredIssue[]) => {
    // Cut into a page first, so that only the entries on it are turned into their shown form.
    const page = pageOf(c, activityOf(mine(c), of));
    const page_items = page.page_items.map((entry) => shownActivity(mine(c), entry));
    return c.json({ data: { ...page, page_items } });
  };

  api.get('/issues/', (c) => c.json({ data: pageOf(c, inProject(c)) }));
  api.get('/issues/by-identifier/:id', (c) => {
    // Here the id in the path is an identifier such as HOME-1. Identifiers are compared in
    // capitals, so "home-1" finds it too.
    const named = inProject(c).filter(({ identifier }) => identifier === idIn(c).toUpperCase());
    // With no match the list is empty, its first element undefined, and `found` reports the
    // missing issue.
    return c.json({ data: found(visits.withReadiness(mine(c), named)[0], 'Issue') });
  });
  api.get('/issues/dated', (c) => {
    const { start, end } = readQuery(c, body.dayRange);
    return dated(c, visits.datedBetween(inProject(c), start, end));
  });
  // Takes the tracker besides the list, as a project filter narrows only the issues to be shown.
  api.get('/issues/to-book', (c) => dated(c, visits.stillToBook(mine(c), inProject(c))));
  api.get('/overview', (c) => c.json({ data: overviewOf(mine(c), inProject(c)) }));
  api.get('/activity', (c) => activity(c, inProject(c)));
  api.get('/issues/:id/activity', (c) => activity(c, [issue(c)]));

  api.post('/issues/', async (c) =>
    c.json({ data: issues.createIssue(mine(c), await readBody(c, body.newIssue)) }, 201),
  );
  // The body holds the editable fields only; day, time, reminders and repeat go through the `when`
  // route below.
  api.put('/issues/:id', async (c) =>
    c.json({ data: issues.changeIssue(mine(c), issue(c), await readBody(c, body.issueFields)) }),
  );
  api.put('/issues/:id/when', async (c) =>
    c.json({ data: issues.setWhen(mine(c), issue(c), await readBody(c, body.when)) }),
  );
  api.post('/issues/:id/tick', async (c) => {
    const ticked = (await readBody(c, body.tick)).done;
    // Ticking is an ordinary change of status, so it also sets the closing time, is recorded and
    // creates the next repetition. Taking the tick away leads to "to do", whatever the status was
    // before.
    const status_id = ticked ? setup.statusIds.done : setup.statusIds.toDo;
    return c.json({ data: issues.changeIssue(mine(c), issue(c), { status_id }) });
  });
  api.post('/issues/stage', async (c) => {
    const { issue_ids, staged, restore_closed } = await readBody(c, body.staging);
    for (const id of issue_ids) {
      // `restore_closed` lets a closed issue return to the board without being reopened. Issues
      // already in the wanted state are passed over.
      issues.stageIssue(mine(c), issues.issueOf(mine(c), id), staged, restore_closed);
    }
    return done(c);
  });
  api.post('/issues/:id/move', async (c) => {
    const { target_id, position } = await readBody(c, body.move);
    // The target comes from the body and is looked up like the issue in the path; whether both are
    // siblings is decided by `moveIssue`.
    const target = issues.issueOf(mine(c), target_id);
    issues.moveIssue(mine(c), { issue: issue(c), target, position });
    return done(c);
  });
  api.delete('/issues/:id', (c) => {
    issues.deleteIssue(mine(c), issue(c));
    return done(c);
  });
};

/** The sections of an issue's page. Adding to a list returns the whole list. */
export const sectionRoutes: Routes = (api, services) => {
  const { mine, issue } = readers(services);
  // Registers reading and adding for one section under the same path. `read` serves both, so the
  // answer to an addition has the same form as the list itself.
  const list = (
    name: string,
    read: (c: Request) => unknown,
    add: (c: Request) => Promise<unknown>,
  ) => {
    api.get(`/issues/:id/${name}`, (c) => c.json({ data: read(c) }));
    api.post(`/issues/:id/${name}`, async (c) => {
      // Has to finish before the list is read, or the answer would lack the new part.
      await add(c);
      return c.json({ data: read(c) }, 201);
    });
  };
  const removable = (name: string, remove: (c: Request) => unknown) =>
    api.delete(`/issues/:id/${name}/:part`, (c) => {
      remove(c);
      return done(c);
    });
  // Looks only through the parts passed in, which belong to the issue in the path. The id of
  // another issue's comment is therefore not found here.
  const part = <T extends { id: number }>(c: Request, parts: T[], what: string) =>
    sections.partOf(parts, idIn(c, 'part'), what);

  // Includes links made from the other issue. `seenFrom` then describes each from this side, so
  // what one issue depends on shows up there as incoming.
  const links = (c: Request) => sections.linksOf(mine(c), issue(c));
  list(
    'links',
    (c) => links(c).map((link) => sections.seenFrom(mine(c), issue(c), link)),
    async (c) => {
      const { target_id, relation } = await readBody(c, body.link);
      sections.addLink(mine(c), issue(c), issues.issueOf(mine(c), target_id), relation);
    },
  );
  removable('links', (c) => sections.removeLink(mine(c), part(c, links(c), 'Link')));

  const notes = (c: Request) => ofIssue(mine(c).noteLinks, issue(c));
  list('note-links', notes, async (c) =>
    sections.linkNote(mine(c), issue(c), await readBody(c, body.noteLink)),
  );
  // Takes the issue as well as the link, unlike the removal of a comment, which is a plain removal
  // of the record.
  removable('note-links', (c) => sections.unlinkNote(mine(c), issue(c), part(c, notes(c), 'Link')));

  const comments = (c: Request) => ofIssue(mine(c).comments, issue(c));
  list('comments', comments, async (c) =>
    sections.addComment(mine(c), issue(c), await readBody(c, body.comment)),
  );
  removable('comments', (c) => mine(c).comments.remove(part(c, comments(c), 'Comment').id));

  const attachments = (c: Request) => ofIssue(mine(c).attachments, issue(c));
  const attachment = (c: Request) => part(c, attachments(c), 'Attachment');
  list('attachments', attachments, async (c) => {
    // The only addition here that arrives as an uploaded file and not through a body form. Name
    // and type are those sent with the upload.
    const file = await readUpload(c);
    const bytes = new Uint8Array(await file.arrayBuffer());
    sections.attach(mine(c), issue(c), { name: file.name, type: file.type, bytes });
  });
  removable('attachments', (c) => sections.detach(mine(c), issue(c), attachment(c)));
  api.get('/issues/:id/attachments/:part/content', (c) => {
    // The record and its content are stored apart: the record is found by its id, and the name of
    // the file is derived from that id.
    const file = found(services.store.file(attachmentFile(mine(c), attachment(c).id)), 'File');
    // The disposition makes a browser download the file and not open it as a page, whatever type
    // was sent with the upload.
    return c.body(file.bytes, 200, {
      'Content-Type': file.type,
      'Content-Disposition': 'attachment',
    });
  });

  list(
    'tasks',
    (c) => visits.thingsToDo(mine(c), issue(c)),
    async (c) => {
      const task = await readBody(c, body.task);
      // The body takes one of two forms: a `name` creates a new task for this issue, a `target_id`
      // links an issue that exists.
      if ('name' in task) visits.addTask(mine(c), issue(c), task);
      else visits.linkTask(mine(c), issue(c), issues.issueOf(mine(c), task.target_id));
    },
  );
  list(
    'followups',
    (c) => {
      // Follow-ups are ordinary issues that point back through `origin_id`, so they are found by
      // going through all issues of the user.
      const { id } = issue(c);
      return mine(c)
        .issues.list()
        .filter(({ origin_id }) => origin_id === id);
    },
    async (c) => {
      const { kind, name } = await readBody(c, body.followUp);
      visits.addFollowUp(mine(c), issue(c), kind, name);
    },
  );
};
