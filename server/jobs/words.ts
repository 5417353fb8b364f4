/**
 * The first phrase in a flag's or rule's text that a description contains. Phrases are separated by
 * commas or "or", and match if all their words are found, in the singular or the plural.
 */
export function phraseFound(looksFor: string, words: ReadonlySet<string>): string | undefined {
  return looksFor
    .split(/[,;.]|\bor\b/)
    .map((phrase) => phrase.trim())
    .find((phrase) => {
      const wanted = [...wordsOf(phrase)].filter((word) => !fillers.has(word));
      return wanted.length > 0 && wanted.every((word) => words.has(word));
    });
}

export function wordsOf(...texts: (string | null)[]): Set<string> {
  const words = texts.join(' ').toLowerCase();
  return new Set(words.match(/[\p{L}\d]+/gu)?.map((word) => word.replace(/(?<=...)s$/, '')));
}

const fillers = wordsOf('a an the and of to in on at for with is are that they their it company');
