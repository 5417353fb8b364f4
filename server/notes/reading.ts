/** What the server extracts from a page's Markdown. */
export interface Reading {
  /** The linked pages, with the text of the first link to each. */
  links: Map<string, string | null>;
  /** The text in one line, without URLs, block syntax and the data of charts. */
  words: string;
}

const fencedCode = /^[ >]*(`{3,}|~{3,})(.*)\n([\s\S]*?)(?:^[ >]*\1[`~]* *$|(?![\s\S]))/gm;
const inlineCode = /(?<!\\)`[^`\n]+`/g;
const pageLink =
  /(?:(?<!\\)\[((?:\\.|[^[\]\\]){0,512})\]\(<?|(?<!\\)(?:\]\(<?|<|\]: *))kb:\/\/doc\/([0-9a-f-]{36})(?![\w-])/gi;

const known = new WeakMap<object, Reading>();

/** Computed once for each stored version of a page. */
export function readingOf(page: { body: string }): Reading {
  const reading = known.get(page) ?? { links: linksIn(page.body), words: wordsIn(page.body) };
  known.set(page, reading);
  return reading;
}

function linksIn(body: string): Reading['links'] {
  const links: Reading['links'] = new Map();
  const prose = body.replace(fencedCode, '').replace(inlineCode, '');
  for (const [, anchor, target = ''] of prose.matchAll(pageLink)) {
    const id = target.toLowerCase();
    if (!links.has(id)) links.set(id, anchor ? withoutEscapes(anchor) : null);
  }
  return links;
}

function wordsIn(body: string): string {
  const words = body
    .replace(fencedCode, (_block, _fence, language, code) => (language === 'chart' ? '' : code))
    .replace(/!?\[((?:\\.|[^[\]\\]){0,512})\]\([^)\s]{0,2048}\)/g, '$1')
    .replace(/^[ |:=-]+$/gm, '')
    .replace(/^[ >]*(?:#{1,6} |(?:[-+*]|\d+[.)]) (?:\[[ x]\] ?)?)?/gm, '')
    .replace(/(?<!\\)(?:\*+|~~|`+)/g, '')
    .replace(/(?<!\\)\||\\$/gm, ' ')
    .replace(/(?<!\\)&#x([0-9a-f]{1,4});/gi, (_sign, code) =>
      String.fromCharCode(Number.parseInt(code, 16)),
    );
  return withoutEscapes(words).replace(/\s+/g, ' ').trim();
}

const withoutEscapes = (text: string) => text.replace(/\\([!-/:-@[-`{-~])/g, '$1');

/** About two lines of a text, from a little before a position in it, cut between words. */
export function excerpt(words: string, place = 0): string {
  const start = place > 50 ? Math.min(place, words.indexOf(' ', place - 50) + 1 || place) : 0;
  const piece = words.slice(start, start + 160);
  const isCut = start + piece.length < words.length;
  return `${start ? '…' : ''}${isCut ? `${piece.replace(/ \S*$/, '')}…` : piece}`;
}
