/** After an empty line, a line that begins with a heading or a letter ends any list, quote or table. */
export function nextCut(markdown: string, from: number): number | undefined {
  const cut = /\S[^\S\n]*\n\n+(?=[#\p{L}])/gu;
  cut.lastIndex = from;
  return cut.test(markdown) ? cut.lastIndex : undefined;
}

/** Link and footnote definitions apply to the whole page, so a page with any must be parsed in one go. */
export const canBeCut = (markdown: string) => !markdown.includes(']:');

/** The most characters that the editor can lay out, and parse, in one go without a noticeable delay. */
const [longestPage, longestPart] = [120_000, 16_000];

/** Whether parsing the page for the editor would block typing, as with a log of thousands of lines. */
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
