/*
 * Checks that notes keep their meaning on the way from Markdown to the editor's document and back,
 * and that wiki links, partial saves, reading in pieces and merging of changes give the expected
 * text. One editor context without a view is started as the module loads, and the tests share its
 * parser, schema and serializer. Documents come either from parsed Markdown or from small
 * builders, for content that is typed and not loaded.
 */
import {
  commands,
  config,
  Editor,
  init,
  keymap,
  parser,
  parserCtx,
  pasteRule,
  schema,
  schemaCtx,
  serializer,
  serializerCtx,
} from '@milkdown/kit/core';
import { Clock, Container, Ctx } from '@milkdown/kit/ctx';
import type { Node } from '@milkdown/kit/prose/model';
import { expect, test, vi } from 'vitest';
import type { NotebookEntry } from '../records.ts';
import { changeBeside } from './changeBeside.ts';
import { markdownPlugins, repairMarkdown } from './markdown.ts';
import { markdownWriter } from './markdownWriter.ts';
import { readInPieces } from './readInPieces.ts';

/** The whole editor except its view, which needs a browser. */
async function editorWithoutView(): Promise<Ctx> {
  // Milkdown's timers signal each other through these global functions, which Node lacks. They are
  // bound because the methods need their EventTarget as `this`.
  const events = new EventTarget();
  for (const name of ['addEventListener', 'removeEventListener', 'dispatchEvent'] as const) {
    vi.stubGlobal(name, events[name].bind(events));
  }
  const ctx = new Ctx(new Container(), new Clock());
  const core = [schema, parser, serializer, commands, keymap, pasteRule, init(Editor.make())];
  // Every plugin is set up before any is started, and then all start together: they wait for each
  // other, so awaiting them one by one would stall on the schema, which needs `init` from the end
  // of the list.
  const starts = [...core, config(repairMarkdown), ...markdownPlugins].map((use) => use(ctx));
  await Promise.all(starts.map((start) => start()));
  return ctx;
}

const ctx = await editorWithoutView();
const read = ctx.get(parserCtx);
const types = ctx.get(schemaCtx);
const page = (id: string, name: string, deleted_at: string | null = null) =>
  ({ id, name, deleted_at, entry_type: 'document' }) as NotebookEntry;
/**
 * One page is deleted and two differ only in case, so the link tests can show that the deleted one
 * is passed over and the first match wins.
 */
const pages = [page('0', 'Shed', 'then'), page('1', 'Garden'), page('2', 'garden')];
/**
 * A new writer each time, so no result depends on blocks written by an earlier test.
 */
const write = (doc: Node) => markdownWriter(ctx.get(serializerCtx), () => pages).write(doc);

test.each([
  '\\# a **b**',
  '[k](kb://doc/1) and [ spaced ](https://a.example "title")',
  '- [ ]\n- [x] done\n- \\[ ]',
  '- ```\n  code\n  ```\n- # Head\n- ***',
  'See [[Nowhere]] and [[Shed]]',
  '```js title="a"\nb\n```',
  '- a\n  > b\n\n  | c |\n  | - |\n  | d |',
  '- a\n\n* b\n\n1. c\n\n1) d',
  'A [](https://a.example) link\n\n[unused]: https://b.example "Title"',
  'a[^1] ~~b~~\n\n[^1]: c',
  '<details>\n\nline\\\nbreak, soft\nbreak, <b>tag</b> ![picture](a.png)',
  '`[[Garden]]` [\\[\\[Garden\\]\\]](https://a.example)\n\n```\n[[Garden]]\n```',
])('loaded Markdown is unchanged by saving: %j', (markdown) => {
  const doc = read(markdown);
  // This text form shows node and mark names but no attributes, such as a link's address.
  expect(read(write(doc)).toString()).toBe(doc.toString());
  // Saving may change spacing and escapes, so both are left out. What remains includes the
  // addresses, titles and ticks that the comparison above can't see.
  const signs = (text: string) => text.replace(/[\s\\]/g, '');
  expect(signs(write(doc))).toBe(signs(markdown));
});

/**
 * The schema checks the content, so a block built wrongly throws here and not later in the writer.
 */
const node = (type: string, content: (Node | string)[] = [], attrs = {}) =>
  types.node(
    type,
    attrs,
    content.map((piece) => (typeof piece === 'string' ? types.text(piece) : piece)),
  );
const p = (...content: (Node | string)[]) => node('paragraph', content);
/**
 * A tight list of one item: null makes it plain, true or false makes it a task.
 */
const list = (checked: boolean | null, ...content: Node[]) =>
  node('bullet_list', [node('list_item', content, { checked, spread: false })]);
const lineBreak = node('hardbreak');
const code = (text: string) => types.text(text, [types.mark('inlineCode')]);

test.each<[string, Node, string]>([
  ['Markdown characters', p('# 1. *a* ~5 and ~6 <b> &#x20;'), ''],
  ['"#" at the end of a heading', node('heading', ['C # ']), ''],
  [
    'code with "\\|" in a cell',
    node('table', [
      node('table_header_row', [node('table_header', [p(code('a\\|b'), code('c|d'))])]),
      node('table_row', [node('table_cell', [p(code('grep "www.a.example\\|*b*"'), ' c')])]),
    ]),
    '',
  ],
  ['an empty task', list(false, p()), ''],
  ['an empty nested task', list(false, p('task'), list(false, p())), ''],
  ['an empty nested item', list(null, p('item'), list(null, p())), ''],
  ['text after a nested list', list(null, p('a'), list(null, p('b')), p('c')), ''],
  ['an item that begins with an empty line', list(null, p(), p('a')), '- a\n'],
  ['line breaks at the end', p('a', lineBreak, lineBreak, ' '), 'a\n'],
  ['a task that is a heading', list(true, node('heading', ['a'])), '- [x]\n  # a\n'],
])('typed content survives saving and loading: %s', (_what, block, saved) => {
  const doc = node('doc', [block]);
  // An expected text is given where saving drops or rearranges something, such as line breaks at
  // the end; such a document can't equal the one read back.
  if (saved) expect(write(doc)).toBe(saved);
  else expect(read(write(doc)).toString()).toBe(doc.toString());
  if (block.type.name === 'bullet_list') {
    // Compared separately because `toString` leaves out whether an item is ticked.
    expect(read(write(doc)).child(0).child(0).attrs.checked).toBe(block.child(0).attrs.checked);
  }
});

// Only the first bar separates page from label, so "Garden|a|b" is labelled "a|b". Spaces are
// ignored in finding the page but kept in the label, and a name that is partly bold is no link.
test.each([
  ['[[garden]]', '[garden](kb://doc/1)'],
  ['a [[ Garden ]] b', 'a [ Garden ](kb://doc/1) b'],
  ['[[Garden|the beds]], [[Garden|a|b]]', '[the beds](kb://doc/1), [a|b](kb://doc/1)'],
  ['**[[Garden]]**', '**[Garden](kb://doc/1)**'],
  ['[[Gar**den**]]', '\\[\\[Gar**den**]]'],
  ['[[Shed]]', '[[Shed]]'],
])('the wiki link %s is saved as %s', (typed, saved) => {
  expect(write(read(typed))).toBe(`${saved}\n`);
});

test('only blocks that changed, or whose wiki links changed target, are serialized again', () => {
  const serialize = vi.fn(ctx.get(serializerCtx));
  let entries = pages;
  // The writer gets a function, so it sees the list that is assigned below.
  const writer = markdownWriter(serialize, () => entries);
  const doc = read('one\n\n[[Fence]]\n\nthree');
  writer.write(doc);
  entries = [...pages, page('3', 'Fence')];
  // Forgets the calls of the first save, so that only those of the second are counted.
  serialize.mockClear();
  // Replaces only the third block. The second is the same node as before, but its link now finds a
  // page, which makes two calls; "one" must cause none.
  const changed = doc.copy(doc.content.replaceChild(2, p('four')));
  expect(writer.write(changed)).toBe('one\n\n[Fence](kb://doc/3)\n\nfour\n');
  expect(serialize).toHaveBeenCalledTimes(2);
});

// Fences, comments and a pre element hold empty lines followed by a letter or heading, which look
// like places to cut but aren't. The last case has definitions that are used far from where they
// stand.
test.each([
  '# a\n\n- b\n\n- [x] c\n\n  d\n\ne _f_\n\n> g\n\nh\n=\n\n| i |\n| - |\n\n    j\n\n\nk',
  'a\n\n```\nb\n\nend\n\n# c\n```\n\nd\n\n- ```\n  e\n\nf\n\n~~~\ng\n\nh',
  'a\n\n<!-- b\n\nend\n\nc -->\n\nd\n\n<pre>\n\ne\n\n</pre>\n\nf',
  'See [this] and that[^1]\n\nb\n\n[this]: https://a.example\n\nc\n\n[^1]: d',
])('a page parsed in chunks equals the page parsed at once: %j', async (markdown) => {
  // Unlike `toString`, the JSON form includes attributes, so these must match as well.
  expect((await readInPieces(read, markdown, 0)).toJSON()).toEqual(read(markdown).toJSON());
});

test.each([
  ['Hub\n\nGears and', 'Hub\n\n- Brakes\n\nGears', 'Hub\n\n- Brakes\n\nGears and\n'],
  ['# Hub\n\nGears', 'Hub\n\nGears, bell', '# Hub\n\nGears, bell\n'],
  ['Hub\n\nGears', 'Saddle', 'Saddle\n'],
  ['Hub\n\nGrips', 'Hub\n\nGoggles', undefined],
])('typed here: %j, changed elsewhere: %j, together: %j', (mine, theirs, both) => {
  const doc = read(mine);
  // The first document is the common starting point. The change is applied to what was typed here,
  // so it must bring in only the other side's edits.
  const change = changeBeside(read('Hub\n\nGears'), doc, read(theirs));
  // When both sides changed the same paragraph there is no change to apply, and undefined is
  // passed through for the comparison.
  expect(change && write(change.apply(doc).doc as Node)).toBe(both);
});
