/*
 * Checks request bodies and query strings and turns them into typed values before a library method
 * gets them. Small checks such as season and rating come first, and the larger schemas share them.
 * Edits and viewings extend the revision schema, so a client must say which revision it last read;
 * episode changes carry none.
 */
import * as z from 'zod/mini';
import {
  longestReview,
  longestViewingNote,
  metadataProviders,
  mostChangesPerRequest,
  mostEpisodes,
  mostSeasons,
  watchKinds,
  watchStatuses,
} from '#/apps/watch/records.ts';
import { daysBetween } from '#/ui/dates/calendar.ts';
import * as field from '../schemas.ts';

const upTo = (most: number) => z.int().check(z.gte(0), z.lte(most));
const kind = z.enum(watchKinds);
const provider = z.enum(metadataProviders);
/**
 * Zero must pass, because specials are stored as season 0.
 */
const season = upTo(mostSeasons);
const episode = upTo(mostEpisodes);
/**
 * Half steps from 0.5 to 10: 7.5 passes, 0 and 7.3 fail. Null stands for no rating.
 */
const rating = z.nullable(z.number().check(z.gte(0.5), z.lte(10), z.multipleOf(0.5)));

export const filters = z.object({
  query: z.optional(z.string()),
  kind: z.optional(kind),
  status: z.optional(z.enum(watchStatuses)),
  label: z.optional(z.string()),
});

export const revision = z.object({ expected_revision: z.int() });

export const edits = z.extend(revision, {
  status: z.enum(watchStatuses),
  priority: upTo(100),
  labels: z.array(field.name()).check(z.maxLength(200, 'These are too many labels')),
  rating,
  review: field.text(longestReview),
  episodes_watched: episode,
});

const change = z.object({
  season,
  episode,
  watched: z.boolean(),
  rating: z.optional(rating),
  watched_on: z.optional(field.day),
});
export const episodeChanges = z.object({
  changes: z.array(change).check(z.maxLength(mostChangesPerRequest)),
});

export const newViewing = z.extend(revision, {
  viewing: z.object({
    id: z.guid(),
    watched_on: field.day,
    season: z.nullable(season),
    episode: z.nullable(episode),
    note: field.text(longestViewingNote),
  }),
});

const release = z.object({
  kind: z.enum(['movie', 'premiere', 'episode']),
  season: z.nullable(season),
  episode: z.nullable(episode),
  date: z.nullable(field.day),
  name: field.text(500),
  precision: field.text(20),
});
export const newTitle = z.object({
  title: z.object({ name: field.name(500), kind, releases: z.array(release) }),
});

export const search = z.object({
  query: field.name(255),
  kind,
  provider,
  media_type: z.optional(z.string()),
});

export const titleToImport = z.object({
  source: z.object({ provider, media_type: field.name(20), external_id: field.name() }),
  kind,
});

/**
 * Start and end may be the same day. They are compared as text, which gives the order of time
 * because the year comes first, then month and day.
 */
export const days = z
  .object({ start: field.day, end: field.day })
  .check(
    z.refine(
      ({ start, end }) => start <= end && daysBetween(start, end) <= 366,
      'Choose an ordered date range of at most 366 days',
    ),
  );
export type Days = z.infer<typeof days>;

/**
 * A query value arrives as text, so it is converted before the checks: "2" becomes 2, "1.5" fails
 * the multiple of 1, and a page left out becomes 1.
 */
export const discoveryPage = z.object({
  page: z._default(z.coerce.number().check(z.gte(1), z.lte(500), z.multipleOf(1)), 1),
});
