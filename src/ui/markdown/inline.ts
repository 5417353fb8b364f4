/** A piece of text: plain, or enclosed by a pair of marks. */
export type InlinePart =
  | { type: 'text' | 'code' | 'address'; text: string }
  | { type: 'strong' | 'emphasis' | 'strikethrough'; text: string }
  | { type: 'link' | 'picture'; text: string; target: string };

/** The text without its inline marks. */
export function stripInlineMarkdown(text: string): string {
  return splitInlineMarkdown(text)
    .map((part) => (hasInnerMarks(part) ? stripInlineMarkdown(part.text) : part.text))
    .join('');
}

/**
 * Whether the part's text can contain more marks. No kind can be nested in itself, so recursion ends
 * soon.
 */
function hasInnerMarks({ type }: InlinePart): boolean {
  return type === 'link' || type === 'strong' || type === 'emphasis' || type === 'strikethrough';
}

/** Splits a text at its marks. The nearest closing mark wins, and there are no escape characters. */
export function splitInlineMarkdown(text: string): InlinePart[] {
  const parts: InlinePart[] = [];
  const readCode = codeReader(text);
  const readTarget = targetReader(text);
  const possibleStart = /[`*_~[!h]/g;
  let plainFrom = 0;

  for (let start = possibleStart.exec(text); start; start = possibleStart.exec(text)) {
    const at = start.index;
    const form = readCode(at) ?? readPair(text, at) ?? readTarget(at) ?? readAddress(text, at);
    if (!form) continue;
    const [part, end] = form;
    if (at > plainFrom) parts.push({ type: 'text', text: text.slice(plainFrom, at) });
    parts.push(part);
    plainFrom = end;
    possibleStart.lastIndex = end;
  }
  if (plainFrom < text.length) parts.push({ type: 'text', text: text.slice(plainFrom) });
  return parts;
}

/** A part and the index after its closing mark. */
type Form = [part: InlinePart, end: number];

/** Code is enclosed by two runs of the same number of backticks; all runs are paired in one pass. */
function codeReader(text: string): (at: number) => Form | null {
  const closingRuns = new Map<number, RegExpExecArray>();
  const openRuns = new Map<number, number>();
  for (const run of text.matchAll(/`+/g)) {
    const opening = openRuns.get(run[0].length);
    if (opening !== undefined) closingRuns.set(opening, run);
    openRuns.set(run[0].length, run.index);
  }
  return (at) => {
    const closing = closingRuns.get(at);
    if (!closing) return null;
    const marks = closing[0].length;
    return [{ type: 'code', text: text.slice(at + marks, closing.index) }, closing.index + marks];
  };
}

const pairs = [
  ['strong', /\*\*(.+?)\*\*/sy],
  // The lookahead settles on the nearest closing pair before the character after it is tested.
  ['strong', /(?<![A-Za-z0-9])__(?=(.+?)__)\1__(?![A-Za-z0-9])/sy],
  ['emphasis', /\*(?!\s)([^*]+)(?<!\s)\*/y],
  // A pair inside a word is not a mark: `price__net__total` stays as written.
  ['emphasis', /(?<![A-Za-z0-9]_?)_(?!\s)([^_]+)(?<!\s)_(?!_?[A-Za-z0-9])/y],
  ['strikethrough', /~~(.+?)~~/sy],
] as const;

function readPair(text: string, at: number): Form | null {
  for (const [type, pattern] of pairs) {
    pattern.lastIndex = at;
    const match = pattern.exec(text);
    if (match) return [{ type, text: match[1] ?? '' }, pattern.lastIndex];
  }
  return null;
}

/** Parses links, and images from the assistant's workspace. */
function targetReader(text: string): (at: number) => Form | null {
  const nextBracket = forwardSearch(text, /\]/g);
  const nextTargetEnd = forwardSearch(text, /[)\s]/g);
  const nextOuterEnd = forwardSearch(text, /[()\s]/g);

  const read = (type: 'link' | 'picture', from: number): Form | null => {
    const textEnd = nextBracket(from);
    if (text[textEnd + 1] !== '(') return null;
    const targetFrom = textEnd + 2;
    const end = nextTargetEnd(targetFrom);
    if (text[end] !== ')') return null;
    const part = { type, text: text.slice(from, textEnd), target: text.slice(targetFrom, end) };
    const drawable =
      type === 'picture' ? /^\/workspace\/./.test(part.target) : part.text && part.target;
    if (!drawable) return null;

    const outerEnd = nextOuterEnd(end + 1);
    if (text[outerEnd] !== ')' || !opensBracket(part.target)) return [part, end + 1];
    return [{ ...part, target: text.slice(targetFrom, outerEnd) }, outerEnd + 1];
  };
  return (at) => {
    if (text.startsWith('![', at)) return read('picture', at + 2);
    return text[at] === '[' ? read('link', at + 1) : null;
  };
}

/** Finds the next match from positions that only move forward, so the text is searched only once. */
function forwardSearch(text: string, pattern: RegExp): (from: number) => number {
  let found = -1;
  return (from) => {
    if (found < from) {
      pattern.lastIndex = from;
      found = pattern.exec(text)?.index ?? text.length;
    }
    return found;
  };
}

/** A bare web address, without the punctuation that ends the surrounding sentence. */
function readAddress(text: string, at: number): Form | null {
  const pattern = /https?:\/\/[^\s<]+[^\s<>.,:;"')\]]/y;
  pattern.lastIndex = at;
  const match = pattern.exec(text);
  if (!match) return null;
  const closing = text[pattern.lastIndex] === ')' && opensBracket(match[0]) ? ')' : '';
  return [{ type: 'address', text: match[0] + closing }, pattern.lastIndex + closing.length];
}

/** Whether the ")" after an address belongs to it, as in ".../Mercury_(planet)". */
function opensBracket(address: string): boolean {
  return address.lastIndexOf('(') > address.lastIndexOf(')');
}
