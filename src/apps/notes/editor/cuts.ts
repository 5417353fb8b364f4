/** A heading or a word that begins its line, after an empty one, ends every list, quote and table. */
export function nextCut(markdown: string, from: number): number | undefined {
  const cut = /\S[^\S\n]*\n\n+(?=[#\p{L}])/gu;
  cut.lastIndex = from;
  return cut.test(markdown) ? cut.lastIndex : undefined;
}

/** The definition of a link or a footnote holds for the whole page. */
export const canBeCut = (markdown: string) => !markdown.includes(']:');

/** The editor lays out so much at once without being noticed, and reads so much of it. */
const [longestPage, longestPart] = [120_000, 16_000];

/** Whether the editor would hold up the keys while it reads the page: a log of thousands of lines, say. */
export function isTooLong(markdown: string): boolean {
  if (markdown.length > longestPage) return true;
  if (markdown.length <= longestPart || !canBeCut(markdown)) return markdown.length > longestPart;
  for (let from = 0; ; ) {
    const cut = nextCut(markdown, from);
    if ((cut ?? markdown.length) - from > longestPart) return true;
    if (cut === undefined) return false;
    from = cut;
  }
}
