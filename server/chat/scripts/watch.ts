/*
 * Suggests up to one film and one series from the built-in catalogue. It filters out what is in
 * the user's library or not released, takes the first of each kind, and yields a step with a card
 * for each. The library is only read: adding a title is left to the user.
 */
import { castOf, describeWork, sourceOf } from '../../watch/catalogue.ts';
import { Library } from '../../watch/library.ts';
import { works } from '../../watch/works.ts';
import { call, type Script, say, think } from '../script.ts';

/** Recommends a film and a series from the catalogue that have been released and aren't in the library. */
export const recommendTitles: Script = {
  example: 'Help me find something to watch.',
  fits: ({ text }) =>
    /\b(something to watch|what (should|can) i watch|recommend.* (film|movie|series|anime))/i.test(
      text,
    ),
  *reply({ services, owner, reader }) {
    const library = new Library(services, owner);
    // A work with null for opens has no known opening and is left out, as is one above 0.
    const unseen = works.filter(
      ({ id, opens }) => opens !== null && opens <= 0 && !library.idOfWork(id),
    );
    // A kind with nothing left adds no pick, so there can be two, one or none.
    const picks = ['movie', 'tv'].flatMap(
      (kind) => unseen.find((work) => work.kind === kind) ?? [],
    );

    yield think('Something that is out already, and not yet in the library.');
    yield call('list_watch', {}, () => ({ output: { total: library.matching({}).length } }));
    for (const work of picks) {
      const { name, kind, year, genres, cover_url, source_url } = describeWork(
        work,
        sourceOf(work),
        services.now(),
      );
      // The cover is a path on this server, so it needs the reader's origin in front. Without a
      // reader there is no cover.
      const cover = cover_url && reader ? reader.origin + cover_url : null;
      const title = { name, kind, year, genres, source_url, cover_url: cover, cast: castOf(work) };
      yield call('recommend_watch', { name, kind }, () => ({
        output: { recommendation: { title, reason: work.synopsis, resolved: true } },
      }));
    }
    yield say(
      picks.length > 0
        ? `Try ${picks.map(({ name }) => `**${name}**`).join(' or ')}. To keep a title, add it under “Find a title” in Watch.`
        : 'Every film and series of the built-in catalogue that is out is in your library already.',
    );
  },
};
