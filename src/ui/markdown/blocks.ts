/**
 * Splits Markdown text into a tree of blocks and leaves inline marks in their text. At each line
 * the readers are tried in a fixed order; each returns null, or a block with the index of the line
 * after it, and the paragraph reader takes what the others decline. Quotes run the same loop on
 * their stripped lines, while lists are gathered as flat lines and then nested by indent. The test
 * that ends a paragraph must recognise the same openings as the readers, so a new kind of block
 * belongs in both.
 */
export type MarkdownBlock =
  | { type: 'paragraph'; text: string }
  | { type: 'heading'; level: number; text: string }
  | { type: 'code'; language: string; code: string; complete: boolean }
  | { type: 'rule' }
  | { type: 'quote'; blocks: MarkdownBlock[] }
  | { type: 'table'; header: string[]; rows: string[][] }
  | MarkdownListBlock;

export interface MarkdownListBlock {
  type: 'list';
  ordered: boolean;
  /** The number of the first item. */
  start: number;
  /**
   * `text` may hold several lines, joined by "\n". `children` is the one list nested below the
   * item, if there is one.
   */
  items: { text: string; children: MarkdownListBlock | null }[];
}

export interface MarkdownListLine {
  /**
   * In characters, with a tab counted as two.
   */
  indent: number;
  ordered: boolean;
  /**
   * 1 for an item without a number.
   */
  number: number;
  text: string;
}

/** Parses a text in a single pass, with at most one line of lookahead. */
export function parseMarkdownBlocks(text: string): MarkdownBlock[] {
  return readBlocks(text.replace(/\r\n?/g, '\n').split('\n'), 0);
}

/** The first blocks of a text, without a heading at the end that would have nothing below it. */
export function previewBlocks(blocks: MarkdownBlock[], most = blocks.length): MarkdownBlock[] {
  let end = Math.min(most, blocks.length);
  // For a paragraph, a heading and a paragraph with `most` 2, `end` drops to 1. A text that is
  // shown whole keeps a heading at its end.
  while (end > 1 && end < blocks.length && blocks[end - 1]?.type === 'heading') end -= 1;
  return blocks.slice(0, end);
}

/**
 * The maximum depth of parsed quotes and lists. Deeper ones are kept as text, including their marks, so
 * that no amount of nesting makes a text slow to parse or impossible to render.
 */
const deepestNesting = 20;

/** A block and the index of the line after it. */
type Read = [block: MarkdownBlock, next: number];

function readBlocks(lines: string[], depth: number): MarkdownBlock[] {
  const blocks: MarkdownBlock[] = [];
  let at = 0;
  // Ends only because each reader returns an index greater than `at`.
  while (at < lines.length) {
    const line = lines[at] ?? '';
    if (isBlank(line)) {
      at += 1;
      continue;
    }
    // The order settles lines that fit several readers: "- a | b" above "---|---" is the header of
    // a table, not a list item.
    const [block, next] =
      readCode(line, lines, at) ??
      readHeading(line, at) ??
      readRule(line, at) ??
      readQuote(line, lines, at, depth) ??
      readTable(line, lines, at) ??
      readList(line, lines, at) ??
      readParagraph(line, lines, at);
    blocks.push(block);
    at = next;
  }
  return blocks;
}

/** Whether a line ends the paragraph before it. */
export function startsMarkdownBlock(line: string, next: string | undefined): boolean {
  return (
    openingFence(line) !== null ||
    headingStart.test(line) ||
    isRule(line) ||
    quoteStart.test(line) ||
    startsTable(line, next) ||
    listLine(line) !== null
  );
}

/**
 * Without a closing fence, the code runs to the last line and `complete` is false. The index
 * returned then lies past the end, which also ends the loop in `readBlocks`.
 */
function readCode(line: string, lines: string[], at: number): Read | null {
  const opening = openingFence(line);
  if (!opening) return null;
  const [, fence = '', language = ''] = opening;
  const code = linesWhile(lines, at + 1, (candidate) => !closesFence(candidate, fence));
  const end = at + 1 + code.length;
  const complete = end < lines.length;
  return [{ type: 'code', language, code: code.join('\n'), complete }, end + 1];
}

/**
 * Only a single word may follow the fence, so a line such as "```a```" doesn't open a block.
 */
function openingFence(line: string): RegExpExecArray | null {
  return /^(`{3,}|~{3,})\s*([\w+#.-]*)$/.exec(line.trim());
}

/**
 * The closing fence has the same character and at least the length of the opening one, so code
 * between "````" can contain "```".
 */
function closesFence(line: string, fence: string): boolean {
  const marks = line.trim();
  return marks.startsWith(fence) && /^(`+|~+)$/.test(marks);
}

/**
 * The space is required: "#tag" stays text.
 */
const headingStart = /^(#{1,6})\s+/;

function readHeading(line: string, at: number): Read | null {
  const start = headingStart.exec(line);
  if (!start) return null;
  const [opening, marks = ''] = start;
  // Closing marks are separated from the title by a space: "C#" keeps its own.
  const text = line
    .slice(opening.length)
    .replace(/(^|\s)#+\s*$/, '')
    .trim();
  return [{ type: 'heading', level: marks.length, text }, at + 1];
}

function readRule(line: string, at: number): Read | null {
  return isRule(line) ? [{ type: 'rule' }, at + 1] : null;
}

/**
 * Spaces between the marks are ignored, so "- - -" is a rule, but the marks must all be alike.
 */
function isRule(line: string): boolean {
  return /^\s*[-*_]/.test(line) && /^(-{3,}|\*{3,}|_{3,})$/.test(line.replace(/\s+/g, ''));
}

const quoteStart = /^\s*>\s?/;

/**
 * Takes one mark off each line: ">> a" becomes "> a", which the inner call reads as a quote within
 * the quote. At the deepest nesting, the line is left to the readers after this one.
 */
function readQuote(line: string, lines: string[], at: number, depth: number): Read | null {
  if (depth === deepestNesting || !quoteStart.test(line)) return null;
  const quoted = linesWhile(lines, at, (candidate) => quoteStart.test(candidate));
  const content = quoted.map((quotedLine) => quotedLine.replace(quoteStart, ''));
  return [{ type: 'quote', blocks: readBlocks(content, depth + 1) }, at + quoted.length];
}

/**
 * The line of dashes is skipped, and the alignment in its colons isn't kept. The table ends at the
 * first line without a "|".
 */
function readTable(line: string, lines: string[], at: number): Read | null {
  if (!startsTable(line, lines[at + 1])) return null;
  const rows = linesWhile(lines, at + 2, (candidate) => candidate.includes('|'));
  return [
    { type: 'table', header: splitTableRow(line), rows: rows.map(splitTableRow) },
    at + 2 + rows.length,
  ];
}

function startsTable(line: string, next: string | undefined): boolean {
  return (
    line.includes('|') &&
    next !== undefined &&
    splitTableRow(next).every((cell) => /^:?-{2,}:?$/.test(cell))
  );
}

/**
 * The outer bars are optional: "| a | b |" and "a | b" give the same cells. An empty cell between
 * bars stays, so that later ones keep their column.
 */
export function splitTableRow(line: string): string[] {
  return line
    .trim()
    .replace(/^\|/, '')
    .replace(/\|$/, '')
    .split('|')
    .map((cell) => cell.trim());
}

function readList(line: string, lines: string[], at: number): Read | null {
  let last = listLine(line);
  if (!last) return null;
  const gathered: [MarkdownListLine, ...MarkdownListLine[]] = [last];
  let next = at + 1;
  for (; next < lines.length; next += 1) {
    const candidate = lines[next] ?? '';
    const item = listLine(candidate);
    if (item) {
      gathered.push(item);
      last = item;
    } else if (isBlank(candidate)) {
      // A blank line stays inside the list only if an item follows directly; two in a row end it.
      if (!listLine(lines[next + 1] ?? '')) break;
    } else if (/^\s/.test(candidate)) {
      // `last` is the very object in `gathered`, so this extends the item already gathered.
      last.text += `\n${candidate.trim()}`;
    } else {
      break;
    }
  }
  return [buildMarkdownList(gathered), next];
}

function listLine(line: string): MarkdownListLine | null {
  // White space must follow the mark, so "*bold*" and "1.5" are no items. "- - -" would pass,
  // which is why rules are turned away below.
  const start = /^(\s*)(?:[-*+]|(\d{1,9})[.)])\s+/.exec(line);
  if (!start || isRule(line)) return null;
  const [opening, space = '', number] = start;
  return {
    indent: space.replaceAll('\t', '  ').length,
    ordered: number !== undefined,
    number: Number(number ?? 1),
    text: line.slice(opening.length),
  };
}

/**
 * A list still being filled. The `parent` links are the stack of open lists, `indent` is that of
 * the list's first line, and the outermost `depth` is 1.
 */
interface OpenList {
  block: MarkdownListBlock;
  indent: number;
  parent: OpenList | null;
  depth: number;
}

/** Nests list lines by their indents; the first line of each list determines its kind and number. */
export function buildMarkdownList(
  lines: [MarkdownListLine, ...MarkdownListLine[]],
): MarkdownListBlock {
  const outermost = openList(lines[0], null);
  let list = outermost;
  // Begins with the first line again, because `openList` leaves the items empty.
  for (const line of lines) {
    // With indents 0, 2, 0, the last line closes the nested list. With 0, 2, 1 it stays in the
    // nested list, as 1 is still deeper than the parent's 0.
    while (list.parent && line.indent <= list.parent.indent) list = list.parent;
    const itemAbove = list.block.items.at(-1);
    // Once the limit is reached, deeper lines become further items of the innermost list.
    if (itemAbove && line.indent > list.indent && list.depth < deepestNesting) {
      list = openList(line, list);
      itemAbove.children = list.block;
    }
    list.block.items.push({ text: line.text, children: null });
  }
  return outermost.block;
}

function openList(first: MarkdownListLine, parent: OpenList | null): OpenList {
  const { ordered, number, indent } = first;
  return {
    block: { type: 'list', ordered, start: number, items: [] },
    indent,
    parent,
    depth: parent ? parent.depth + 1 : 1,
  };
}

/**
 * Takes its first line untested, so some reader accepts every line. The later ones are tested
 * together with the line below, without which the header of a table can't be told from text.
 */
function readParagraph(line: string, lines: string[], at: number): Read {
  const more = linesWhile(
    lines,
    at + 1,
    (candidate, index) => !isBlank(candidate) && !startsMarkdownBlock(candidate, lines[index + 1]),
  );
  return [{ type: 'paragraph', text: [line, ...more].join('\n') }, at + 1 + more.length];
}

function isBlank(line: string): boolean {
  return line.trim() === '';
}

/** The lines from an index up to the first one that doesn't pass. */
function linesWhile(
  lines: string[],
  from: number,
  passes: (line: string, index: number) => boolean,
): string[] {
  let end = from;
  while (end < lines.length && passes(lines[end] ?? '', end)) end += 1;
  return lines.slice(from, end);
}
