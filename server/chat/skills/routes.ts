/*
 * Answers the HTTP requests for a user's skills: reading, importing, editing, comparing with a
 * newer shipped text, and listing uses. Handlers check their input against the schemas at the end,
 * build Skills and Uses for the requesting user, and wrap the result in `data`. Skills supplies
 * texts and versions, while Uses adds counts taken from stored replies. Nothing is cached between
 * calls, so the import handler reads the skill again after saving it.
 */
import * as z from 'zod/mini';
import { found, type Request, type Routes } from '../../family.ts';
import { readBody, readQuery, userOf } from '../../requests.ts';
import * as field from '../../schemas.ts';
import { readSkillFile } from './skillFile.ts';
import { Skills } from './skills.ts';
import { Uses } from './uses.ts';

export const skillRoutes: Routes = (api, services) => {
  const skills = (c: Request) => new Skills(services, userOf(c));
  // Building a Uses walks through the user's chats, so the list route builds one and hands its
  // `count` to map() rather than building one per skill.
  const uses = (c: Request) => new Uses(services, userOf(c));
  const skillIn = (c: Request) => skills(c).get(c.req.param('name') ?? '');

  api.get('/', (c) => c.json({ data: skills(c).list().map(uses(c).count) }));
  api.post('/import', async (c) => {
    const { text: file, other_files } = await readBody(c, importBody);
    const { name, text } = readSkillFile(file);
    // Without a versionId, importing a name that exists adds a version and leaves the earlier ones
    // alone. Under a shipped name it creates an override if there is none.
    skills(c).save(name, text, { changeNote: 'Imported' });
    const skill = uses(c).count(skills(c).get(name));
    // Just the names of the other files are sent, so that the answer can say how many were not
    // imported.
    return c.json({ data: { skill, left_out: other_files.length } }, 201);
  });
  api.get('/:name', (c) => c.json({ data: uses(c).count(skillIn(c)) }));
  api.put('/:name/text', async (c) => {
    // version_id is split off because it says which version to continue and is no part of the text
    // that gets stored.
    const { version_id: versionId, ...text } = await readBody(c, textBody);
    const { name, title } = skillIn(c);
    // The title is blank for a moment while the user retypes it.
    const titled = { ...text, title: text.title.trim() ? text.title : title };
    return c.json({ data: { version_id: skills(c).save(name, titled, { versionId }) } });
  });
  api.get('/:name/versions', (c) => {
    const versions = skills(c).versions(skillIn(c).name);
    // Bodies can be as long as a million characters, so the list omits them; the route for a
    // single version returns its body.
    return c.json({ data: versions.map(({ body: _, ...version }) => version) });
  });
  api.get('/:name/versions/:id', (c) => {
    const versions = skills(c).versions(skillIn(c).name);
    const version = versions.find(({ id }) => id === c.req.param('id'));
    return c.json({ data: found(version, 'Version') });
  });
  api.post('/:name/override/remove', (c) => {
    skills(c).removeOverride(skillIn(c).name);
    return c.body(null, 204);
  });
  api.get('/:name/change', (c) => c.json({ data: skills(c).change(skillIn(c).name) }));
  api.post('/:name/change', async (c) => {
    const { choice, ostrel_version_id } = await readBody(c, choiceBody);
    skills(c).choose(skillIn(c).name, choice, ostrel_version_id);
    return c.body(null, 204);
  });
  api.get('/:name/uses', (c) => {
    const { name } = skillIn(c);
    const { page = 1 } = readQuery(c, pageQuery);
    return c.json({ data: uses(c).page(name, page, skills(c).overriddenSince(name)) });
  });
};

/**
 * These schemas may stand below the routes because handlers read them when a request arrives,
 * after the module has been evaluated.
 */
const longText = field.text(1_000_000);
const importBody = z.object({ text: longText, other_files: z.array(z.string()) });
const textBody = z.object({
  title: field.text(255),
  description: field.text(1024),
  body: longText,
  version_id: z.optional(z.string()),
});
const choiceBody = z.object({
  choice: z.enum(['add', 'keep', 'remove']),
  ostrel_version_id: z.string(),
});
/**
 * Query values arrive as text, so "2" is coerced to 2 before the checks; "0" and "1.5" are
 * refused.
 */
const pageQuery = z.object({
  page: z.optional(z.pipe(z.coerce.number(), z.int().check(z.gte(1)))),
});
