/*
 * Checks the block parser and the inline splitter with tables of sources and expected results,
 * then feeds both with very long input. Small builders write the expected blocks, so that a row
 * reads almost like the source it describes. Inline parts are written back as one line of text,
 * which shows nesting and targets together. The stripped text is compared separately, because it
 * comes from a recursion of its own.
 */
import { describe, expect, test } from 'vitest';
import {
  type MarkdownBlock,
  type MarkdownListBlock,
  parseMarkdownBlocks,
  previewBlocks,
} from './blocks.ts';
import { splitInlineMarkdown, stripInlineMarkdown } from './inline.ts';

const rule: MarkdownBlock = { type: 'rule' };
const paragraph = (text: string): MarkdownBlock => ({ type: 'paragraph', text });
const heading = (level: number, text: string): MarkdownBlock => ({ type: 'heading', level, text });
const quote = (...blocks: MarkdownBlock[]): MarkdownBlock => ({ type: 'quote', blocks });
/**
 * `complete` is false only where the text ends before a closing fence, as in the first code row.
 */
const code = (language: string, text: string, complete = true): MarkdownBlock => ({
  type: 'code',
  language,
  code: text,
  complete,
});

/** A list starting at a number, or with bullets; an item with a nested list is a pair. */
const list = (
  start: number | '•',
  ...items: (string | [string, MarkdownListBlock])[]
): MarkdownListBlock => ({
  type: 'list',
  ordered: start !== '•',
  start: start === '•' ? 1 : start,
  items: items.map((item) => {
    // A plain string becomes an item with `children: null`. `toEqual` tells null from undefined,
    // so the parser has to set null on items without a nested list.
    const [text, children] = typeof item === 'string' ? [item, null] : item;
    return { text, children };
  }),
});

describe('blocks', () => {
  // The first element of a row is the source, all others are the blocks expected from it, in
  // order. Some rows differ in one detail that decides the result: one blank line between items
  // keeps `a` and `b` in one list, while two put `c` in a new one. A list takes its number from
  // its first item, so `3.` followed by `7)` is one list starting at 3.
  test.each<[source: string, ...blocks: MarkdownBlock[]]>([
    ['one\r\n  two\r\rthree', paragraph('one\n  two'), paragraph('three')],

    ['```\n# a\n\n~~~\n  b', code('', '# a\n\n~~~\n  b', false)],
    ['````c++\n```\n ````` \nafter', code('c++', '```'), paragraph('after')],
    ['~~~ chart \n{}\n```\n~~~', code('chart', '{}\n```')],
    ['```two words', paragraph('```two words')],

    ['# Title #', heading(1, 'Title')],
    ['## Working with C#', heading(2, 'Working with C#')],
    ['### C# ###  ', heading(3, 'C#')],
    ['# ', heading(1, '')],
    ['#tag\n # indented\n####### seven', paragraph('#tag\n # indented\n####### seven')],

    ['text\n- - -\n***\n _ _ _ ', paragraph('text'), rule, rule, rule],
    ['--\n**_', paragraph('--\n**_')],

    ['> a\n>b\n> > c\nd', quote(paragraph('a\nb'), quote(paragraph('c'))), paragraph('d')],
    ['> a\n\n> b', quote(paragraph('a')), quote(paragraph('b'))],

    ['a | b\n--', { type: 'table', header: ['a', 'b'], rows: [] }],
    [
      'text\n| a | b |\n|:--|--:|\n| 1 | 2 | 3 |\n|\nend',
      paragraph('text'),
      { type: 'table', header: ['a', 'b'], rows: [['1', '2', '3'], ['']] },
      paragraph('end'),
    ],
    ['a | b\nc | d', paragraph('a | b\nc | d')],

    ['- a\n2. b\n* c', list('•', 'a', 'b', 'c')],
    ['3. a\n7) b', list(3, 'a', 'b')],
    ['It was\n2019. A good year', paragraph('It was'), list(2019, 'A good year')],
    ['- a\n\n- b\n\n\n- c', list('•', 'a', 'b'), list('•', 'c')],
    ['- a\n  more\nb', list('•', 'a\nmore'), paragraph('b')],
    ['- a\n- b\n* * *', list('•', 'a', 'b'), rule],
    [
      '  - a\n\t- tab\n    1. b\n      - c\n    - d\n- e',
      list('•', 'a', ['tab', list(1, ['b', list('•', 'c')], 'd')], 'e'),
    ],
  ])('%j', (source, ...blocks) => {
    expect(parseMarkdownBlocks(source)).toEqual(blocks);
  });

  test('a preview does not end with a heading, unless there is nothing else to show', () => {
    const blocks = parseMarkdownBlocks('# a\n# b\ntext\n# c');
    // The four blocks are two headings, a text and a heading. A limit of 2 would end at the second
    // heading, so 1 block is left; that one is a heading too, but nothing else remains. Limits of
    // 4 and 9 cover everything, and then the last heading stays.
    const lengths = [undefined, 0, 1, 2, 3, 4, 9].map((most) => previewBlocks(blocks, most).length);
    expect(lengths).toEqual([4, 0, 1, 1, 3, 4, 4]);
  });
});

/** Writes each part as its type around its contents: `strong(text)`. */
const outline = (text: string): string =>
  splitInlineMarkdown(text)
    .map((part) => {
      if (part.type === 'text') return part.text;
      // The text of these kinds is literal, so `*b*` inside code must not be outlined as emphasis.
      // An address would even be found again in its own text, and the recursion would never end.
      const held = ['code', 'address', 'picture'].includes(part.type)
        ? part.text
        : outline(part.text);
      return `${part.type}(${held}${'target' in part ? ` → ${part.target}` : ''})`;
    })
    .join('');

describe('inline marks', () => {
  // Each row holds the source, its outline and its stripped text. In `***a***` the first two stars
  // open a strong part and the nearest two close it. That leaves `*a` inside, where the single
  // star has no partner, and one star after it: `strong(*a)*`.
  test.each([
    ['`a *b*` ``c`d`` `e``', 'code(a *b*) code(c`d) `e``', 'a *b* c`d `e``'],
    ['**a *b* ~~c\nd~~**', 'strong(a emphasis(b) strikethrough(c\nd))', 'a b c\nd'],
    ['***a***', 'strong(*a)*', '*a*'],
    ['2*3*4 and 2 * 3 * 4', '2emphasis(3)4 and 2 * 3 * 4', '234 and 2 * 3 * 4'],
    ['snake_case_name _a b_', 'snake_case_name emphasis(a b)', 'snake_case_name a b'],
    ['a __b_c__ d__e__', 'a strong(b_c) d__e__', 'a b_c d__e__'],
    ['__a__b __c__', '__a__b strong(c)', '__a__b c'],
    ['\\*a\\* **** <b>&amp;', '\\emphasis(a\\) **** <b>&amp;', '\\a\\ **** <b>&amp;'],
    ['[**a**](/b) [](c) [d](e f)', 'link(strong(a) → /b) [](c) [d](e f)', 'a [](c) [d](e f)'],
    ['![](/workspace/a.png)', 'picture( → /workspace/a.png)', ''],
    ['![a](/b.png)', '!link(a → /b.png)', '!a'],
    ['(see https://a.b/c,d.)', '(see address(https://a.b/c,d).)', '(see https://a.b/c,d.)'],
    ['<http://a.b> http://a', '<address(http://a.b)> http://a', '<http://a.b> http://a'],
    ['(https://a.b/c_(d)).', '(address(https://a.b/c_(d))).', '(https://a.b/c_(d)).'],
    ['([a](/b_(c)) [d](/(e) f)', '(link(a → /b_(c)) link(d → /(e) f)', '(a d f)'],
    ['[a](/b(c)[d](e)', 'link(a → /b(c)link(d → e)', 'ad'],
    ['![a](/b(c) d)', '!link(a → /b(c) d)', '!a d)'],
  ])('%j', (text, forms, stripped) => {
    expect(outline(text)).toBe(forms);
    expect(stripInlineMarkdown(text)).toBe(stripped);
  });
});

test('any text is parsed in linear time, however deeply it is nested', () => {
  // Nothing here measures time. Work that grows with the square of the length would take some 40
  // billion steps at this size, and the test would seem to hang.
  const size = 200_000;
  // With `[`, each copy could search to the end of the text for a bracket that never comes.
  // Others, such as `**a`, are closed by their next copy and give very many short parts.
  const unfinished = [
    '>',
    '> ',
    '- ',
    '|',
    '[',
    '![',
    '](',
    '[a](b',
    '![](b',
    '*',
    '**a',
    ' __a',
    '~~',
    '`a',
  ];
  // `repeat` drops the fraction when the length doesn't divide evenly. The final dot comes after a
  // long run of spaces, so a pattern that expects the line to end there fails late. The last text
  // has backtick runs of all different lengths, so none finds a partner.
  const texts = [
    ...unfinished.map((marks) => marks.repeat(size / marks.length)),
    ...['#', '```', '- - -', '|'].map((marks) => `${marks}${' '.repeat(size)}.`),
    Array.from({ length: 700 }, (_, indent) => `${' '.repeat(indent)}- a`).join('\n'),
    Array.from({ length: 700 }, (_, length) => '`'.repeat(length)).join(' '),
  ];
  for (const text of texts) {
    // Only a result of some kind is required. An exception, such as a stack overflow on deep
    // nesting, fails the test too.
    expect(parseMarkdownBlocks(text).length).toBeGreaterThan(0);
    expect(stripInlineMarkdown(text).length).toBeGreaterThan(0);
  }
});
