/*
 * Searches a list of entries in memory and returns hits with a short piece of text around the
 * match. The query becomes one case-insensitive pattern, which selects the entries and then also
 * locates the snippet. The order of the entries is kept, and there is no ranking.
 */
import {
  type EntryKind,
  entryText,
  type JournalEntry,
  type JournalSearchHit,
  voiceItems,
} from '#/apps/journal/records.ts';
import { stripInlineMarkdown } from '#/ui/markdown/inline.ts';

/** Entries whose text or transcript contains these words, ignoring case. */
export function searchEntries(
  entries: readonly JournalEntry[],
  query: string,
  kind: EntryKind | undefined,
): JournalSearchHit[] {
  // Escaping makes punctuation literal: "c++ (" becomes "c\+\+ \(", which would otherwise not even
  // be a valid pattern. The u flag allows such escapes only for syntax characters, so ordinary
  // ones must stay out of the list. Leave out the g flag as well, or test would remember its
  // position from one text to the next.
  const words = new RegExp(query.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&'), 'iu');
  return entries
    .filter((entry) => kind === undefined || kindOf(entry) === kind)
    .flatMap((entry) => {
      const transcripts = voiceItems(entry).map((voice) => voice.transcript);
      // The entry's own text comes before the transcripts, so the snippet is taken from a
      // recording only if the text has no match.
      const text = [entryText(entry), ...transcripts].find((one) => words.test(one));
      if (text === undefined) return [];
      // Asked separately, because it is also true when both match and the snippet comes from the
      // text.
      const matched_in_transcript = transcripts.some((transcript) => words.test(transcript));
      return { entry, snippet: snippetOf(text, words), matched_in_transcript };
    });
}

function kindOf(entry: JournalEntry): EntryKind {
  // Checked first, so a reflection that contains a voice note still counts as a reflection.
  if (entry.preset_name) return 'reflection';
  return voiceItems(entry).length > 0 ? 'voice' : 'written';
}

/** The line of the first match, without Markdown syntax, and cut between words. */
function snippetOf(text: string, words: RegExp): string {
  // A query that itself spans a line break matches no single line; the whole text is used then.
  const line = text.split('\n').find((one) => words.test(one)) ?? text;
  // Removes one leading mark for a heading, list or quotation, such as "## ", "- " or "1. ",
  // before the inline syntax goes.
  const plain = stripInlineMarkdown(line.replace(/^\s*(#+|[-*>]|\d+\.)\s+/, ''));
  // If the query matches only the Markdown itself, such as "**", stripping removes the match. The
  // raw line is shown then, as the position below would otherwise be -1.
  const shown = words.test(plain) ? plain : line;
  const at = shown.search(words);
  // With the match at 200, characters 150 to 199 are kept, less the first word, which may be cut
  // in half. Up to 60 characters are shown whole.
  const before =
    at > 60 ? `…${shown.slice(at - 50, at).replace(/^\S*\s/, '')}` : shown.slice(0, at);
  const rest = shown.slice(at);
  // More than 160 characters from the match onwards are cut to 150, and then back to the last
  // space, so that no half word precedes the ellipsis.
  return before + (rest.length > 160 ? `${rest.slice(0, 150).replace(/\s\S*$/, '')}…` : rest);
}
