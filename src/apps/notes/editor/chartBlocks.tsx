/*
 * Makes code blocks in the chart language appear as drawn charts with a button to show their
 * source. The plugin chooses a view for each code block, marks the chart that holds the cursor
 * with a decoration, and lets arrow keys enter a hidden source. The decoration reaches the view
 * through `update`, which then opens the source. Parsing errors open it too, and `draw` brings the
 * button, preview and source in line with that state.
 */
import type { Node } from '@milkdown/kit/prose/model';
import {
  type EditorState,
  NodeSelection,
  Plugin,
  Selection,
  TextSelection,
  type Transaction,
} from '@milkdown/kit/prose/state';
import {
  Decoration,
  DecorationSet,
  type EditorView,
  type NodeView,
  type ViewMutationRecord,
} from '@milkdown/kit/prose/view';
import { createRoot, type Root } from 'react-dom/client';
import { ChartBlock } from '#/ui/charts/ChartBlock.tsx';
import { parseChartSpec } from '#/ui/charts/chartSpec.ts';
import styles from './body.module.css';

const isChart = (node: Node) => node.type.name === 'code_block' && node.attrs.language === 'chart';

/** A code block in the language "chart" shows its chart, or its source while that is being edited. */
export function chartBlocks() {
  return new Plugin({
    props: {
      nodeViews: {
        // Both views refuse an update that changes a block from chart to plain code or back, so
        // ProseMirror calls this again and the other kind is built.
        code_block: (node, view, getPosition) =>
          isChart(node) ? new ChartCodeBlockView(node, view, getPosition) : plainCodeView(node),
      },
      // Lets a block know that the cursor is in it before the browser has to show the cursor there.
      decorations: ({ doc, selection: { $head } }) => {
        if (!isChart($head.parent)) return null;
        // It has no attributes and so changes nothing visible; only `holdsCursor` in its spec
        // matters, which the view's `update` looks for.
        const mark = Decoration.node($head.before(), $head.after(), {}, { holdsCursor: true });
        return DecorationSet.create(doc, [mark]);
      },
      handleKeyDown: enterByArrow,
    },
  });
}

/** A page that begins with a chart must not open with the cursor in the chart's hidden source. */
export function startOutsideCharts({ doc, selection, tr }: EditorState): Transaction {
  let start: Selection | null = selection;
  // Charts in a row are skipped one by one, looking for text only: from chart, chart, paragraph
  // the cursor lands in the paragraph.
  while (start && isChart(start.$head.parent)) {
    start = Selection.findFrom(doc.resolve(start.$head.after()), 1, true);
  }
  // With no text after the charts, the first chart is selected as a whole, which keeps the cursor
  // out of its source.
  return tr.setSelection(start ?? NodeSelection.create(doc, selection.$head.before()));
}

const arrows = {
  ArrowUp: ['up', -1],
  ArrowLeft: ['left', -1],
  ArrowDown: ['down', 1],
  ArrowRight: ['right', 1],
} as const;

/** The browser would skip a hidden source. */
function enterByArrow(view: EditorView, event: KeyboardEvent): boolean {
  const { doc, selection, tr } = view.state;
  const isPlain = !event.shiftKey && !event.ctrlKey && !event.metaKey && selection.empty;
  if (!isPlain || !(event.key in arrows) || !selection.$head.parent.isTextblock) return false;
  const [direction, step] = arrows[event.key as keyof typeof arrows];
  // For a paragraph "ab" at position 0 the edges are 0 and 4, and the search for the neighbouring
  // block starts from there.
  const edge = step > 0 ? selection.$head.after() : selection.$head.before();
  const next = Selection.findFrom(doc.resolve(edge), step);
  // Within the text the arrow is left to the browser; only a move that would leave the block is
  // taken over.
  if (!next || !isChart(next.$head.parent) || !view.endOfTextblock(direction)) return false;
  view.dispatch(tr.setSelection(next).scrollIntoView());
  return true;
}

function plainCodeView({ type }: Node): NodeView {
  const dom = document.createElement('pre');
  const contentDOM = dom.appendChild(document.createElement('code'));
  dom.spellcheck = false;
  return { dom, contentDOM, update: (node) => node.type === type && !isChart(node) };
}

class ChartCodeBlockView implements NodeView {
  /**
   * The fields below append to this element as they are initialized, so their order is also the
   * order on the page.
   */
  readonly dom = document.createElement('div');
  private readonly button = this.dom.appendChild(document.createElement('button'));
  private readonly preview = this.dom.appendChild(document.createElement('div'));
  private readonly source = this.dom.appendChild(document.createElement('pre'));
  readonly contentDOM = this.source.appendChild(document.createElement('code'));
  private readonly drawing: Root = createRoot(this.preview);
  private node: Node;
  /**
   * Only `toggle` sets this back to false, so moving the cursor out of the source does not close
   * it.
   */
  private showsSource = false;

  constructor(node: Node, view: EditorView, getPosition: () => number | undefined) {
    this.node = node;
    this.dom.className = styles.chart ?? '';
    this.button.type = 'button';
    this.button.contentEditable = 'false';
    this.preview.contentEditable = 'false';
    this.source.spellcheck = false;
    this.button.addEventListener('mousedown', (event) => event.preventDefault());
    // The position is asked for at the click, since edits earlier in the page move the block.
    this.button.addEventListener('click', () => this.toggle(view, getPosition()));
    this.draw();
  }

  update(node: Node, decorations: readonly Decoration[]): boolean {
    if (!isChart(node)) return false;
    this.node = node;
    if (decorations.some(({ spec }) => spec.holdsCursor)) this.showsSource = true;
    this.draw();
    return true;
  }

  stopEvent({ target }: Event): boolean {
    // Clicks on the button and in the chart are kept from the editor, which would otherwise treat
    // them as its own.
    return target === this.button || (target instanceof Element && this.preview.contains(target));
  }

  ignoreMutation({ type, target }: ViewMutationRecord): boolean {
    // React and `draw` change the DOM outside the source. ProseMirror would take that for an edit
    // and read the block again, so only changes in the source and of the selection get through.
    return type !== 'selection' && !this.contentDOM.contains(target);
  }

  destroy(): void {
    // React may still be rendering the screen that this block is being removed from.
    queueMicrotask(() => this.drawing.unmount());
  }

  private toggle(view: EditorView, position: number | undefined): void {
    if (position === undefined) return;
    this.showsSource = !this.showsSource;
    // Comes before the selection, because the source must be visible to take the cursor. It may
    // also set `showsSource` back to true if the chart has an error, and the lines below depend on
    // the final value.
    this.draw();
    const { doc, tr } = view.state;
    // For a chart at position 10 the cursor goes to 11, the start of its source. On closing, the
    // block at 10 is selected instead, as a cursor left inside would open the source again.
    const selection = this.showsSource
      ? TextSelection.create(doc, position + 1)
      : NodeSelection.create(doc, position);
    view.dispatch(tr.setSelection(selection));
    if (this.showsSource) view.focus();
  }

  private draw(): void {
    const source = this.node.textContent;
    const parsed = parseChartSpec(source);
    const error = 'error' in parsed ? parsed.error : undefined;
    if (error) this.showsSource = true;
    this.button.textContent = this.showsSource ? 'Show chart' : 'Edit chart source';
    this.button.ariaExpanded = String(this.showsSource);
    this.source.hidden = !this.showsSource;
    // With an error both stay visible, the message and the source to correct; otherwise exactly
    // one of them is.
    this.preview.hidden = this.showsSource && !error;
    this.drawing.render(
      error ? (
        <p className={styles.problem}>Cannot draw chart: {error}</p>
      ) : (
        <ChartBlock source={source} />
      ),
    );
  }
}
