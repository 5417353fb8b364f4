import {
  Editor,
  editorViewCtx,
  editorViewOptionsCtx,
  parserCtx,
  rootCtx,
  serializerCtx,
} from '@milkdown/kit/core';
import { clipboard } from '@milkdown/kit/plugin/clipboard';
import { history } from '@milkdown/kit/plugin/history';
import { type Command, EditorState, NodeSelection, Plugin } from '@milkdown/kit/prose/state';
import type { EditorView } from '@milkdown/kit/prose/view';
import { $prose } from '@milkdown/kit/utils';
import { nextFrame } from '#/platform/nextFrame.ts';
import type { Notebook } from '../records.ts';
import styles from './body.module.css';
import { changeBeside } from './changeBeside.ts';
import { chartBlocks, startOutsideCharts } from './chartBlocks.tsx';
import { applyLink, type CommandName, commandsOf, setHeading } from './commands.ts';
import { breakBeforeLast } from './lineBreaks.ts';
import { followLinks, keepTypingLink, type OpenNote } from './links.ts';
import { markdownPlugins, repairMarkdown } from './markdown.ts';
import { markdownWriter } from './markdownWriter.ts';
import { pieceLength, readInPieces } from './readInPieces.ts';
import { addParagraph, roomAtEdges } from './roomAtEdges.ts';
import { tables } from './tables.ts';
import { nextTaskIsOpen, taskBoxes } from './taskBoxes.ts';
import { wholeBlocks } from './wholeBlocks.ts';
import { type Suggestions, wikiLinkAutocomplete } from './wikiLinkAutocomplete.ts';
import { wikiLinkDecorations } from './wikiLinks.ts';

/** What the editor needs from the screen around it. */
export interface EditorHost {
  /** The id of the element that lists the suggestions. */
  listId: string;
  entries: () => Notebook;
  onChange: (markdown: string) => void;
  onFormatting: (formatting: Formatting) => void;
  onSuggestions: (suggestions: Suggestions | undefined) => void;
  openNote: OpenNote;
  openExternal: (address: string) => void;
}

/** The formatting at the cursor: the names of its marks, and its heading level or 0. */
export interface Formatting {
  marks: string[];
  heading: number;
}

export type BuiltEditor = Awaited<ReturnType<typeof buildEditor>>;

const attributes = {
  class: styles.body ?? '',
  'aria-label': 'Note body',
  'aria-multiline': 'true',
  'aria-description': 'Select text to format it. Type [[ to link another note.',
  spellcheck: 'true',
};

export async function buildEditor(root: HTMLElement, initial: string, host: EditorHost) {
  const isLong = initial.length > pieceLength;
  // Lets the page around a long text render first.
  if (isLong) await nextFrame();
  let report: ((view: EditorView, before: EditorState) => void) | undefined;
  // Registered before the editor's own plugins, to handle keys first.
  const extensions = [
    taskBoxes(),
    chartBlocks(),
    wikiLinkDecorations(host.entries, host.openNote),
    wikiLinkAutocomplete(host.entries, host.onSuggestions, host.listId),
    followLinks(host.openNote, host.openExternal),
    keepTypingLink(),
    nextTaskIsOpen(),
    breakBeforeLast(),
    tables(),
    roomAtEdges(),
    wholeBlocks(),
    new Plugin({ view: () => ({ update: (view, before) => report?.(view, before) }) }),
  ];
  const editor = await Editor.make()
    .config(repairMarkdown)
    .config((ctx) => {
      ctx.set(rootCtx, root);
      ctx.set(editorViewOptionsCtx, { attributes, editable: () => report !== undefined });
    })
    .use(extensions.map((plugin) => $prose(() => plugin)))
    .use([markdownPlugins, history, clipboard].flat())
    .create();

  const view = editor.ctx.get(editorViewCtx);
  // A long page is parsed, built and laid out in separate frames, and shown once it is complete.
  view.dom.hidden = true;
  const read = editor.ctx.get(parserCtx);
  const doc = await readInPieces(read, initial);
  if (isLong) await nextFrame();
  view.updateState(EditorState.create({ doc, plugins: view.state.plugins }));
  if (isLong) await nextFrame();
  view.dom.hidden = false;

  const commands = commandsOf(editor.ctx);
  const writer = markdownWriter(editor.ctx.get(serializerCtx), host.entries);
  view.dispatch(startOutsideCharts(view.state));
  /** The text as it was loaded, and what the editor has made of it. */
  let loaded = { markdown: initial, doc: view.state.doc };
  const stopPreparing = writer.prepare(loaded.doc);

  let told = '';
  report = ({ state }, before) => {
    const formatting = formattingAt(state);
    if (told !== JSON.stringify(formatting)) host.onFormatting(formatting);
    told = JSON.stringify(formatting);
    if (state.doc.eq(before.doc)) return;
    // Undone to its initial state, the text is kept as it was loaded, not as we would write it.
    host.onChange(state.doc.eq(loaded.doc) ? loaded.markdown : writer.write(state.doc));
  };
  const redraw = () => view.updateState(view.state);
  redraw();
  report(view, view.state);

  const run = (command: Command) => {
    if (view.composing) return;
    command(view.state, view.dispatch, view);
    view.focus();
  };
  return {
    run: (name: CommandName) => run(commands[name]),
    setHeading: (level: number) => run(setHeading(editor.ctx, level)),
    applyLink: (address: string) => run(applyLink(address)),
    focus: () => view.focus(),
    /** Prepares for typing after the title, and inserts what was typed before the editor was ready. */
    begin: (typed = '') => {
      // The first key would replace a selected chart or rule.
      const { selection } = view.state;
      if (selection instanceof NodeSelection && selection.node.isBlock)
        addParagraph(view, selection.from);
      for (const sign of typed) type(view, sign);
    },
    /**
     * Shows a newer text. Only what differs is replaced, so the cursor and the page stay in place. What was typed since
     * `before` stays too, and both are reported; false if they are in the same place.
     */
    replace: (markdown: string, before?: string): boolean => {
      const { doc, tr } = view.state;
      const next = read(markdown);
      const change = changeBeside(before === undefined ? doc : read(before), doc, next);
      if (!change || tr.maybeStep(change).failed) return false;
      loaded = { markdown, doc: next };
      view.updateState(view.state.apply(tr.setMeta('addToHistory', false)));
      return true;
    },
    followNotebook: redraw,
    destroy: () => {
      report = undefined;
      stopPreparing();
      editor.destroy();
    },
  };
}

/** Like real key presses, so that "# " makes a heading and Enter starts the next item. */
function type(view: EditorView, sign: string): void {
  const { selection, tr } = view.state;
  const insert = () => tr.insertText(sign);
  if (sign === '\n') {
    const enter = new KeyboardEvent('keydown', { key: 'Enter' });
    view.someProp('handleKeyDown', (handle) => handle(view, enter));
  } else if (
    !view.someProp('handleTextInput', (handle) =>
      handle(view, selection.from, selection.to, sign, insert),
    )
  ) {
    view.dispatch(insert());
  }
}

function formattingAt({ storedMarks, selection: { $from, empty } }: EditorState): Formatting {
  const atStart = (!empty && $from.nodeAfter?.marks) || $from.marks();
  return {
    marks: (storedMarks ?? atStart).map((mark) => mark.type.name),
    heading: $from.parent.type.name === 'heading' ? $from.parent.attrs.level : 0,
  };
}
