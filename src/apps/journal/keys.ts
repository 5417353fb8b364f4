/**
 * Builds the cache keys for the journal's queries. Each starts with `journal`, so matching by the
 * prefix `all` reaches them all, while the parts after it keep users, journals, days and entries
 * apart.
 */
type Id = string | undefined;

export const journalKeys = {
  all: ['journal'],
  default: (user: Id) => ['journal', 'default', user],
  first: (user: Id) => ['journal', 'first', user],
  entries: (journal: Id) => ['journal', 'entries', journal],
  // Extends the `entries` key, so invalidating a journal's entries includes its feed.
  feed: (journal: Id) => [...journalKeys.entries(journal), 'feed'],
  days: (journal: Id, from: string, to: string, tz: Id) => [
    'journal',
    'days',
    journal,
    from,
    to,
    tz,
  ],
  drafts: (journal: Id) => ['journal', 'drafts', journal],
  presets: ['journal', 'presets'],
  reflection: (id: string) => ['journal', 'reflection', id],
  entry: (id: string) => ['journal', 'entry', id],
  entryReflection: (entry: string) => ['journal', 'entry-reflection', entry],
  anniversaries: (journal: Id, day: string) => ['journal', 'anniversaries', journal, day],
};
