/*
 * Connects the journal's URLs to the classes that do the work: a handler reads and checks the
 * request, finds the user's own records, calls one or two methods and wraps the result in data.
 * The lookups at the end build these classes anew for each request with the id of the user who
 * asks, which is how one user is kept out of another's records. Refusals thrown on the way end the
 * handler early. Entries and recordings are registered separately from reflections, where some
 * routes also need a configured key.
 */
import type { JournalDay, JournalSearchPage } from '#/apps/journal/records.ts';
import { settingsOf } from '../admin/providers.ts';
import { daysFromTo, zoneOf } from '../days.ts';
import { found, Refusal, type Request, type Routes, type Services } from '../family.ts';
import { readBody, readQuery, readUpload, userOf } from '../requests.ts';
import * as body from './bodies.ts';
import { Entries, ofDay } from './entries.ts';
import { presets } from './interviewer.ts';
import { addJournal, journalsOf } from './journals.ts';
import { Recordings } from './recordings.ts';
import { Reflections } from './reflections.ts';
import { searchEntries } from './search.ts';

export const entryRoutes: Routes = (api, services) => {
  const { journal, entries, reflections, recordings } = lookups(services);

  // In these two routes the id names a user's space, not a journal, so ownSpace checks it in place
  // of the journal lookup.
  api.get('/spaces/:id/journals', (c) =>
    c.json({ data: journalsOf(services, ownSpace(c)).list() }),
  );
  api.post('/spaces/:id/journals', async (c) => {
    const { name } = await readBody(c, body.newJournal);
    return c.json({ data: addJournal(services, ownSpace(c), name) }, 201);
  });

  api.get('/journals/:id/entries', (c) => {
    const query = readQuery(c, body.listQuery);
    // The query is used twice: the list gets it first, and slice then takes the requested page
    // from what is left.
    return c.json({ data: slice(entries(c).list(journal(c), query), query) });
  });
  api.get('/journals/:id/entries/search', (c) => {
    const query = readQuery(c, body.searchQuery);
    const hits = searchEntries(entries(c).list(journal(c), query), query.q, query.kind);
    // The total counts the hits before paging, so a client that asks for 10 of 25 still learns
    // that there are 25.
    const data: JournalSearchPage = { entries: slice(hits, query), total: hits.length };
    return c.json({ data });
  });
  api.get('/journals/:id/days', (c) => {
    const { from, to } = readQuery(c, body.daysQuery);
    const zone = zoneOf(c, services);
    const all = entries(c).list(journal(c));
    // Only drafts, because a kept reflection has become an entry and would otherwise be counted
    // twice.
    const drafts = reflections(c).list(journal(c), 'draft');
    // Entries have a moment, which needs the zone to become a day. A draft already carries its
    // calendar day, so it is compared as text.
    const days = daysFromTo(from, to).map<JournalDay>((date) => ({
      date,
      entry_count: ofDay(all, date, zone).length,
      draft_reflection_count: drafts.filter((draft) => draft.session_date === date).length,
    }));
    // Days with neither entries nor drafts are left out, so a client must treat a missing date as
    // empty.
    return c.json({ data: days.filter((day) => day.entry_count + day.draft_reflection_count > 0) });
  });
  api.get('/journals/:id/on-this-day', (c) => {
    const { date } = readQuery(c, body.dateQuery);
    return c.json({ data: entries(c).onThisDay(journal(c), date, zoneOf(c, services)) });
  });
  api.post('/journals/:id/entries', async (c) => {
    const { occurred_at, items } = await readBody(c, body.newEntry);
    return c.json({ data: entries(c).add(journal(c), occurred_at, items) }, 201);
  });

  api.get('/entries/:id', (c) => c.json({ data: entries(c).get(idOf(c)) }));
  api.patch('/entries/:id', async (c) => {
    const { revision, items } = await readBody(c, body.entryEdit);
    return c.json({ data: entries(c).edit(idOf(c), revision, items) });
  });
  api.delete('/entries/:id', (c) => {
    // Comes first, so that a refusal here leaves the reflection alone.
    entries(c).remove(idOf(c));
    // The search goes by the entry_id kept in the session and therefore still works after the
    // entry is gone. Recordings from the conversation are held by the reflection, so only removing
    // it deletes them.
    const origin = reflections(c).ofEntry(idOf(c));
    if (origin) reflections(c).remove(origin.id);
    return c.body(null, 204);
  });

  api.post('/journals/:id/media', async (c) => {
    const file = await readUpload(c);
    // Accepts audio of any subtype and two kinds of video, with optional parameters:
    // "audio/webm;codecs=opus" and "video/mp4" pass, "video/quicktime" and "text/html" do not. The
    // last group stops a longer name such as "video/mp4x" from passing. Empty files are refused
    // too.
    if (!/^(audio\/[\w.+-]+|video\/(webm|mp4))(;|$)/.test(file.type) || file.size === 0) {
      throw new Refusal(422, 'This is not a recording.');
    }
    const bytes = new Uint8Array(await file.arrayBuffer());
    // The recording has no holder yet. The client has to send this id with an entry or a reply, or
    // a later upload may sweep it away after a day.
    return c.json({ data: { asset_id: recordings(c).add(journal(c), file.type, bytes) } }, 201);
  });
  api.get('/journals/:id/media/:asset', (c) => {
    const { bytes, type } = recordings(c).file(journal(c), c.req.param('asset'));
    // The type is the one given at upload. As an attachment, the file is downloaded and not
    // displayed as a page when its address is opened.
    return c.body(bytes, 200, { 'Content-Type': type, 'Content-Disposition': 'attachment' });
  });
};

export const reflectionRoutes: Routes = (api, services) => {
  const { journal, reflections } = lookups(services);
  /** The script depends on the key in Administration, like a model would. */
  const interviewer = (c: Request) => {
    // Checked per request, so a key saved in the settings takes effect at once. Starting,
    // replying, retrying and writing the page go through here; reading, keeping and deleting do
    // not, and still work without a key.
    if (settingsOf(services).deepseek_configured) return reflections(c);
    throw new Refusal(503, 'DeepSeek is not set up on this server.');
  };

  api.get('/reflection/presets', (c) => c.json({ data: presets }));
  api.get('/journals/:id/reflections', (c) =>
    c.json({ data: reflections(c).list(journal(c), readQuery(c, body.statusQuery).status) }),
  );
  api.post('/journals/:id/reflections', async (c) => {
    const { preset_key, session_date, timezone } = await readBody(c, body.newReflection);
    const data = interviewer(c).start(journal(c), preset_key, session_date, timezone);
    return c.json({ data }, 201);
  });
  // An entry that was written directly has no reflection, which found turns into a refusal.
  api.get('/entries/:id/reflection', (c) =>
    c.json({ data: found(reflections(c).ofEntry(idOf(c)), 'Reflection') }),
  );

  api.get('/reflections/:id', (c) => c.json({ data: reflections(c).get(idOf(c)) }));
  api.patch('/reflections/:id', async (c) => {
    const { preset_key, prose } = await readBody(c, body.reflectionChange);
    // Both changes are optional, and the preset comes first: if it is refused because the
    // reflection has begun, the prose stays unchanged too. With neither, the reflection is
    // returned as it is.
    if (preset_key !== undefined) reflections(c).switchPreset(idOf(c), preset_key);
    if (prose !== undefined) reflections(c).editPage(idOf(c), prose);
    return c.json({ data: reflections(c).get(idOf(c)) });
  });
  api.post('/reflections/:id/turns', async (c) =>
    c.json({ data: interviewer(c).reply(idOf(c), await readBody(c, body.reply)) }),
  );
  api.post('/reflections/:id/turns/retry', (c) =>
    c.json({ data: interviewer(c).askAgain(idOf(c)) }),
  );
  api.post('/reflections/:id/synthesis', (c) =>
    c.json({ data: interviewer(c).writePage(idOf(c)) }),
  );
  // Repeating this request returns the same entry, so a client may send it again after a lost
  // answer.
  api.post('/reflections/:id/keep', async (c) => {
    const { prose } = await readBody(c, body.keptPage);
    return c.json({ data: { entry: reflections(c).keep(idOf(c), prose) } });
  });
  api.delete('/reflections/:id', (c) => {
    reflections(c).remove(idOf(c));
    return c.body(null, 204);
  });
};

const lookups = (services: Services) => ({
  // Proves that the journal exists among the user's own before its id is passed on. It reads the
  // id from the path, so it fits only routes under /journals/:id.
  journal: (c: Request) => found(journalsOf(services, userOf(c)).get(idOf(c)), 'Journal').id,
  entries: (c: Request) => new Entries(services, userOf(c)),
  reflections: (c: Request) => new Reflections(services, userOf(c)),
  recordings: (c: Request) => new Recordings(services, userOf(c)),
});

const idOf = (c: Request) => c.req.param('id') ?? '';

/**
 * Compares the id in the path with the signed-in user and returns the latter, so the caller always
 * works with the user's own records.
 */
function ownSpace(c: Request): string {
  if (idOf(c) !== userOf(c)) throw new Refusal(403, 'This space belongs to someone else.');
  return userOf(c);
}

interface Paging {
  limit?: number | undefined;
  offset?: number | undefined;
}

/**
 * Without a limit, all that follows the offset is returned. With 25 items, a limit of 10 and an
 * offset of 20, the last 5 come back; an offset past the end gives an empty list.
 */
const slice = <T>(all: T[], { limit = all.length, offset = 0 }: Paging) =>
  all.slice(offset, offset + limit);
