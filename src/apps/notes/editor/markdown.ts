import { remarkStringifyOptionsCtx } from '@milkdown/kit/core';
import type { Ctx } from '@milkdown/kit/ctx';
import {
  codeBlockSchema,
  commonmark,
  emphasisSchema,
  emphasisStarInputRule,
  hardbreakSchema,
  headingIdGenerator,
  headingSchema,
  hrSchema,
  inlineCodeSchema,
  insertHrInputRule,
  linkSchema,
  paragraphSchema,
  remarkPreserveEmptyLinePlugin,
  strongInputRule,
  strongSchema,
  syncHeadingIdPlugin,
} from '@milkdown/kit/preset/commonmark';
import {
  extendListItemSchemaForTask,
  gfm,
  remarkGFMPlugin,
  strikethroughInputRule,
  strikethroughSchema,
} from '@milkdown/kit/preset/gfm';
import { markRule } from '@milkdown/kit/prose';
import { InputRule } from '@milkdown/kit/prose/inputrules';
import { Fragment, type Node } from '@milkdown/kit/prose/model';
import type { MarkSchema, NodeSchema } from '@milkdown/kit/transformer';
import { $inputRule } from '@milkdown/kit/utils';
import { barInCode, codeWithBars, writeCodeWithBars } from './codeInCells.ts';
import { keepUnseenLinks } from './keepUnseenLinks.ts';
import { lineBreak } from './lineBreaks.ts';
import { markerTypedAgain } from './listMarkers.ts';
import { pasteAsCopied } from './pasteAsCopied.ts';

/**
 * The editor's Markdown support, with fixes: as shipped, it changes what people type. Every fix has a
 * case in `markdown.test.ts`; run those before upgrading the library.
 */

// Without these: empty lines would be saved as "<br />", "~5 and ~6" would be struck through, "2 * 3 * 4"
// would lose its signs, and a rule typed at the end would stay selected, to be replaced by the next key.
const unwanted = new Set<unknown>(
  [
    remarkPreserveEmptyLinePlugin,
    syncHeadingIdPlugin,
    emphasisStarInputRule,
    strongInputRule,
    strikethroughInputRule,
    insertHrInputRule,
  ].flat(),
);

/**
 * Typed emphasis begins at a word: after a space, or between a bracket, a quotation mark or a dash and a letter or
 * figure. It ends at one, too: a bracket opens the next, unless it is the mouth of a face. A line break is read as
 * U+FFFC.
 */
function emphasisBy(marker: string, signs: string, alsoAfter = ''): RegExp {
  const afterSpace = String.raw`(?<=^|[\s\ufffc])${marker}(?![\s\p{Pe},.;:/*_])`;
  const opening = String.raw`[\p{Ps}\p{Pd}]|(?<!\p{N})[\p{Pi}\p{Pf}"']${alsoAfter}`;
  const beforeLetter = String.raw`(?<=${opening})${marker}(?=[\p{L}\p{N}])`;
  const words = String.raw`([^${signs}\ufffc]*[^${signs}\s\ufffc])(?<![^:;'(-]\p{Ps})`;
  return new RegExp(`(?:${afterSpace}|${beforeLetter})${words}${marker}$`, 'u');
}
const emphasis = emphasisBy(String.raw`\*`, '*');
// "***both***": after the first asterisk, unless that is one of a masked number.
const strong = emphasisBy(String.raw`(?:\*\*|__)`, '*_', String.raw`|(?<![\p{L}\p{N}*])\*`);

export const markdownPlugins = [
  ...keepUnseenLinks,
  ...codeWithBars,
  markerTypedAgain,
  pasteAsCopied,
  ...[...commonmark, ...gfm].filter((plugin) => !unwanted.has(plugin)),
  $inputRule((ctx) => markRule(/~~(?!\s)([^~]*[^~\s])~~$/, strikethroughSchema.type(ctx))),
  $inputRule((ctx) => markRule(emphasis, emphasisSchema.type(ctx))),
  $inputRule((ctx) =>
    markRule(strong, strongSchema.type(ctx), {
      getAttr: ([typed = '']) => ({ marker: typed.charAt(0) }),
    }),
  ),
  $inputRule(
    (ctx) =>
      new InputRule(/^(---|___\s|\*\*\*\s)$/, ({ doc, tr }, _typed, from, to) => {
        const [$from, rule] = [doc.resolve(from), hrSchema.type(ctx)];
        const index = $from.index(-1);
        if (!$from.node(-1).canReplaceWith(index, index, rule)) return null;
        return tr.delete(from, to).insert($from.before(), rule.create());
      }),
  ),
];

export function repairMarkdown(ctx: Ctx): void {
  ctx.set(headingIdGenerator.key, () => '');
  ctx.set(remarkGFMPlugin.options.key, { singleTilde: false });
  // Replaced, not merged: the editor's own handlers omit some escapes.
  ctx.set(remarkStringifyOptionsCtx, writing);
  ctx.update(paragraphSchema.key, (before) => (c) => withoutLastBreaks(before(c)));
  ctx.update(headingSchema.key, (before) => (c) => withoutLastBreaks(before(c)));
  ctx.update(hardbreakSchema.key, (before) => (c) => lineBreak(before(c)));
  ctx.update(extendListItemSchemaForTask.key, (before) => (c) => listItem(before(c)));
  ctx.update(codeBlockSchema.key, (before) => (c) => codeBlock(before(c)));
  ctx.update(inlineCodeSchema.key, (before) => (c) => inlineCode(before(c)));
  ctx.update(linkSchema.key, (before) => (c) => link(before(c)));
}

type Writing = typeof remarkStringifyOptionsCtx._defaultValue;
type Handler = NonNullable<NonNullable<Writing['handlers']>['text']>;

const writeText: Handler = (node, _parent, state, info) =>
  state
    .safe(node.value, info)
    // A wiki link that matches no page is saved as it was typed.
    .replace(/\\\[\\\[(?=[^\]\n]+\]\](?![([:]))/g, '[[')
    // A trailing space needs no escape. But a plain one would indent a line that it begins, and turn a
    // "#" before it into the end of a heading.
    .replace(/(?<![\\#]|^)&#x20;$/, ' ');

const handlers = { text: writeText, spacedText: writeText, codeWithBars: writeCodeWithBars };

const writing: Writing = {
  bullet: '-',
  handlers,
  // In a tight list item these blocks need an empty line before them, or they would join the one above.
  join: [
    (above, next) => {
      const cannotInterrupt =
        next.type === 'list' &&
        ((next.start ?? 1) !== 1 || !hasText(next.children[0]?.children[0]));
      const goesOn = /^(list|blockquote|table)$/.test(above.type);
      return goesOn || cannotInterrupt || next.type === 'table' ? 1 : undefined;
    },
  ],
};

const hasText = (block: { type: string; children?: unknown[] } | undefined) =>
  block?.type === 'paragraph' && Boolean(block.children?.length);

const writtenBy = <Spec extends NodeSchema | MarkSchema>(
  spec: Spec,
  runner: Spec['toMarkdown']['runner'],
): Spec => ({ ...spec, toMarkdown: { ...spec.toMarkdown, runner } });

const readBy = (spec: NodeSchema, runner: NodeSchema['parseMarkdown']['runner']): NodeSchema => ({
  ...spec,
  parseMarkdown: { ...spec.parseMarkdown, runner },
});

const isBlank = (node: Node | undefined) =>
  node?.type.name === 'hardbreak' || node?.text?.trim() === '';

/** A line break with nothing after it would be parsed as a backslash. */
const withoutLastBreaks = (spec: NodeSchema) =>
  writtenBy(spec, (state, node) => {
    const content = [...node.children];
    while (isBlank(content.at(-1))) content.pop();
    spec.toMarkdown.runner(state, node.copy(Fragment.fromArray(content)));
  });

const isEmptyParagraph = (node: Node) =>
  node.type.name === 'paragraph' && node.children.every(isBlank);

function listItem(spec: NodeSchema): NodeSchema {
  // An item may begin with any block. Otherwise a code block, heading or rule there would be dropped.
  const anyStart = { ...spec, content: '(paragraph | block) block*', parseDOM: pastedItems(spec) };
  const reading = readBy(anyStart, (state, item, type) => {
    // Markdown has no empty task: it is parsed as an item with the text "[ ]".
    const words = item.children?.[0]?.children ?? [];
    const value = words[0]?.value;
    const position = words[0]?.position;
    const isUnescaped = position && position.end.column - position.start.column === 3;
    if (
      item.checked == null &&
      words.length === 1 &&
      isUnescaped &&
      /^\[[ x]\]$/.test(String(value))
    ) {
      item.checked = value === '[x]';
      words.pop();
    }
    spec.parseMarkdown.runner(state, item, type);
  });
  return writtenBy(reading, (state, item) => {
    const { checked, spread } = item.attrs;
    // After an empty first line, the rest would be parsed as being outside the item.
    const blocks = item.children.filter((block) => !isEmptyParagraph(block));
    // The serializer writes a checkbox only before a paragraph.
    const needsOwnBox = checked !== null && blocks[0]?.type.name !== 'paragraph';
    state.openNode('listItem', undefined, { spread, checked: needsOwnBox ? null : checked });
    if (needsOwnBox) state.addNode('paragraph', [{ type: 'html', value: checked ? '[x]' : '[ ]' }]);
    else if (!blocks.length) state.addNode('paragraph', []);
    state.next(Fragment.fromArray(blocks)).closeNode();
  });
}

/** A task copied from elsewhere, such as a reply in Chat, has its tick in a checkbox element. */
const pastedItems = ({ parseDOM = [] }: NodeSchema): NodeSchema['parseDOM'] => [
  {
    tag: 'li:has(> input[type=checkbox], > :not(ul, ol) > input[type=checkbox])',
    getAttrs: (item) => ({ checked: item.querySelector('input')?.checked }),
  },
  ...parseDOM,
];

/** Keeps the text after a code fence's language. */
function codeBlock(spec: NodeSchema): NodeSchema {
  const withMeta = { ...spec, attrs: { ...spec.attrs, meta: { default: null } } };
  const reading = readBy(withMeta, (state, { lang, meta, value }, type) => {
    state.openNode(type, { language: lang ?? '', meta });
    if (value) state.addText(String(value));
    state.closeNode();
  });
  return writtenBy(reading, (state, { textContent, attrs }) =>
    state.addNode('code', undefined, textContent, { lang: attrs.language, meta: attrs.meta }),
  );
}

const inlineCode = (spec: MarkSchema) =>
  writtenBy(spec, (state, mark, { text = '' }) => {
    state.withMark(mark, barInCode.test(text) ? 'codeWithBars' : 'inlineCode', text);
    return true;
  });

function link(spec: MarkSchema): MarkSchema {
  const drawn: MarkSchema = {
    ...spec,
    inclusive: false,
    // Cut and paste go through the DOM, so it must hold every address; only safe ones become an `href`.
    toDOM: ({ attrs: { href, title } }) => {
      const isSafe = /^(https?:|mailto:|kb:\/\/doc\/)/i.test(href);
      return ['a', { href: isSafe ? href : null, title, 'data-href': href }];
    },
    parseDOM: [
      {
        tag: 'a[data-href]',
        getAttrs: (element) => ({ href: element.dataset.href, title: element.title || null }),
      },
      ...(spec.parseDOM ?? []),
    ],
  };
  // The serializer moves spaces at the edges of a plain "text" node out of the link.
  return writtenBy(drawn, (state, mark, node) => {
    spec.toMarkdown.runner(state, mark, node);
    const isPlain = node.marks.every(({ type }) => /^(link|strong|emphasis)$/.test(type.name));
    if (!isPlain || node.marks.at(-1) !== mark || !/^ | $/.test(node.text ?? '')) return false;
    state.addNode('spacedText', undefined, node.text);
    return true;
  });
}
