/*
 * Derives a title and a one-line preview from an entry's Markdown. Its blocks are reduced to plain
 * text and blank ones dropped; the first line left is the title, the rest the preview. Both
 * exported getters share one cached result.
 */
import { type MarkdownBlock, parseMarkdownBlocks } from '#/ui/markdown/blocks.ts';
import { stripInlineMarkdown } from '#/ui/markdown/inline.ts';
import { entryText, type JournalEntry } from './records.ts';

export const entryTitle = (entry: JournalEntry): string => summaryOf(entry).title;

/** The text after the title as one line, possibly empty. */
export const entryPreview = (entry: JournalEntry): string => summaryOf(entry).preview;

/**
 * Keyed by the entry object, not its id: a new object is summarised again, but one changed in
 * place would keep its old summary.
 */
const summaries = new WeakMap<JournalEntry, { title: string; preview: string }>();

function summaryOf(entry: JournalEntry) {
  const known = summaries.get(entry);
  if (known) return known;
  const texts = parseMarkdownBlocks(entryText(entry))
    .map((block) => blockPlainText(block).trim())
    .filter(Boolean);
  const title = oneLine(texts[0]?.split('\n')[0] ?? '');
  // "Walk\nby the sea" followed by "Home late" gives the title "Walk" and the preview "by the sea
  // · Home late". Cutting by length works because `oneLine` has normalised both texts, so the
  // first one starts with the title.
  const [first = '', ...rest] = texts.map(oneLine);
  const preview = [first.slice(title.length).trim(), ...rest].filter(Boolean).join(' · ');
  const summary = { title: title || 'Voice note', preview };
  summaries.set(entry, summary);
  return summary;
}

function blockPlainText(block: MarkdownBlock): string {
  switch (block.type) {
    case 'heading':
    case 'paragraph':
      return stripInlineMarkdown(block.text);
    case 'quote':
      return block.blocks.map(blockPlainText).join(' ');
    case 'list':
      return block.items.map((item) => stripInlineMarkdown(item.text)).join(' ');
    case 'table':
      return block.header.map((cell) => stripInlineMarkdown(cell)).join(' ');
    case 'code':
      return block.code;
    case 'rule':
      return '';
  }
}

const oneLine = (text: string) => text.replace(/\s+/g, ' ').trim();
