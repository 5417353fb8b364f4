/*
 * Builds the editing commands for a note's cursor or selection. Some pass on to commands
 * registered with Milkdown or come from ProseMirror's history; the others make one transaction
 * from the given state and change nothing unless they get a dispatch function. List and task
 * buttons share the same wrapping step, and tables and charts share one way of inserting a block
 * and placing the cursor.
 */
import { type CmdKey, commandsCtx } from '@milkdown/kit/core';
import type { Ctx } from '@milkdown/kit/ctx';
import {
  bulletListSchema,
  createCodeBlockCommand,
  orderedListSchema,
  toggleEmphasisCommand,
  toggleInlineCodeCommand,
  toggleStrongCommand,
  wrapInBlockquoteCommand,
  wrapInHeadingCommand,
} from '@milkdown/kit/preset/commonmark';
import { createTable, toggleStrikethroughCommand } from '@milkdown/kit/preset/gfm';
import { redo, undo } from '@milkdown/kit/prose/history';
import type { Node, NodeType, Schema } from '@milkdown/kit/prose/model';
import { wrapInList } from '@milkdown/kit/prose/schema-list';
import { type Command, Selection } from '@milkdown/kit/prose/state';
import { chartExample } from '#/ui/charts/chartSpec.ts';
import { belowTable } from './wholeBlocks.ts';

/**
 * Follows the keys of the returned object: `satisfies` checks the values without widening the keys
 * to string, so a command added there gets its name here.
 */
export type CommandName = keyof ReturnType<typeof commandsOf>;

/** The commands of the toolbar's buttons. */
export function commandsOf(ctx: Ctx) {
  const bulletList = wrapAsList(bulletListSchema.type(ctx));
  return {
    bold: preset(ctx, toggleStrongCommand),
    italic: preset(ctx, toggleEmphasisCommand),
    strike: preset(ctx, toggleStrikethroughCommand),
    code: preset(ctx, toggleInlineCodeCommand),
    bulletList,
    numberedList: wrapAsList(orderedListSchema.type(ctx)),
    taskList: (state, dispatch, view) => {
      // The wrap is dispatched first, so the task must be set in the view's new state; the given
      // one still lacks the item. In an item's first block the wrap does nothing, and only the
      // task state changes.
      bulletList(state, dispatch);
      return toggleTask(view?.state ?? state, dispatch);
    },
    quote: preset(ctx, wrapInBlockquoteCommand),
    codeBlock: preset(ctx, createCodeBlockCommand),
    table: insertBlock(() => createTable(ctx, 3, 3)),
    chart: insertBlock(chart, true),
    undo,
    redo,
  } satisfies Record<string, Command>;
}

/** Level 0 is plain text. */
export const setHeading = (ctx: Ctx, level: number) => preset(ctx, wrapInHeadingCommand, level);

/** Applies to the selected text, or to what is typed next. */
export const applyLink =
  (href: string): Command =>
  ({ schema, selection: { empty, from, to }, tr }, dispatch) => {
    const link = schema.mark('link', { href });
    dispatch?.(empty ? tr.addStoredMark(link) : tr.addMark(from, to, link));
    return true;
  };

function preset<Given>(ctx: Ctx, { key }: { key: CmdKey<Given> }, given?: Given): Command {
  // The caller's state and dispatch go unused: calling this runs the command, even where
  // ProseMirror would only ask whether it applies.
  return () => ctx.get(commandsCtx).call(key, given);
}

/** The first block of a list item is in a list already; wrapping it would nest another list. */
function wrapAsList(list: NodeType): Command {
  return (state, dispatch) => {
    const { $from } = state.selection;
    // Index 0 is the item's first block. A second paragraph in the item has index 1 and can still
    // be wrapped.
    const beginsItem =
      $from.depth > 1 && $from.node(-1).type.name === 'list_item' && $from.index(-1) === 0;
    return !beginsItem && wrapInList(list)(state, dispatch);
  };
}

const toggleTask: Command = ({ selection: { $from }, tr }, dispatch) => {
  // Goes outwards from the cursor, so in nested lists the innermost item changes.
  for (let depth = $from.depth; depth > 0; depth -= 1) {
    const { type, attrs } = $from.node(depth);
    if (type.name !== 'list_item') continue;
    // Null means a plain item, which becomes an unticked task; a task, ticked or not, becomes
    // plain again.
    const checked = attrs.checked === null ? false : null;
    dispatch?.(tr.setNodeAttribute($from.before(depth), 'checked', checked));
    return true;
  }
  return false;
};

/** The cursor goes into the block, or into a new line after it. The preset's own command may leave it in the text above. */
const insertBlock = (make: (schema: Schema) => Node, withNewLine = false): Command =>
  belowTable(({ schema, tr }, dispatch) => {
    const block = make(schema);
    // Found by identity, as an equal block may exist elsewhere and the replacement may have split
    // the text around it.
    tr.replaceSelectionWith(block, false).doc.descendants((node, position) => {
      if (node !== block) return;
      // With a new line, a block of size 40 at position 5 gets its paragraph at 45 and the cursor
      // at 46. Otherwise the search for a cursor position starts at 6, inside the block.
      const start = withNewLine ? position + block.nodeSize : position;
      if (withNewLine) tr.insert(start, schema.node('paragraph'));
      tr.setSelection(Selection.near(tr.doc.resolve(start + 1)));
    });
    dispatch?.(tr.scrollIntoView());
    return true;
  });

const chart = (schema: Schema) =>
  schema.node('code_block', { language: 'chart' }, schema.text(chartExample));
