import { Fragment, type Node, Slice } from '@milkdown/kit/prose/model';
import { Plugin, Selection } from '@milkdown/kit/prose/state';
import { isInTable } from '@milkdown/kit/prose/tables';
import type { EditorView } from '@milkdown/kit/prose/view';

/** Markdown tables are plain grids with one line per cell; pasted content is made to fit. */
export function tables() {
  return new Plugin({
    props: {
      transformPastedHTML: plainGrids,
      handlePaste: (view, { clipboardData }, slice) => {
        const holdsCells = /<t[dh]\b/i.test(clipboardData?.getData('text/html') ?? '');
        return isInTable(view.state) && !holdsCells && pasteAsLine(view, slice);
      },
      handleKeyDown: (view, { key, shiftKey }) => key === 'Tab' && !shiftKey && addRow(view),
    },
  });
}

/** Tab in the last cell adds a row. */
function addRow(view: EditorView): boolean {
  const { schema, selection, tr } = view.state;
  const { $head } = selection;
  if ($head.depth < 4 || $head.node(-1).type.name !== 'table_cell') return false;
  const end = $head.end(-3);
  if ($head.after(-1) + 1 !== end) return false;
  const row = $head.node(-2);
  const cells = row.children.map((cell) => cell.copy(Fragment.from(schema.node('paragraph'))));
  tr.insert(end, row.copy(Fragment.from(cells)));
  view.dispatch(tr.setSelection(Selection.near(tr.doc.resolve(end + 1))).scrollIntoView());
  return true;
}

/** By default, the editor would replace one cell and its content with each pasted paragraph. */
function pasteAsLine(view: EditorView, { content }: Slice): boolean {
  const { schema, tr } = view.state;
  const line: Node[] = [];
  content.descendants((node) => {
    if (node.type.name === 'hardbreak' || (node.isTextblock && line.length)) {
      line.push(schema.text(' '));
    } else if (node.text) line.push(schema.text(node.text.replaceAll('\n', ' '), node.marks));
    else if (node.isInline) line.push(node);
  });
  if (line.length < 2) return false;
  view.dispatch(tr.replaceSelection(new Slice(Fragment.fromArray(line), 0, 0)).scrollIntoView());
  return true;
}

const breaksLine = 'br, p, div, ul, ol, li, h1, h2, h3, h4, h5, h6, pre, blockquote, hr';

/** The editor would split a table at a cell that holds blocks, and drop a table with only a header. */
function plainGrids(html: string): string {
  if (!/<table/i.test(html) || html.includes('data-pm-slice')) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  for (const table of body.querySelectorAll('table')) {
    // A table that contains another one is only used for layout.
    if (table.querySelector('table')) continue;
    const rows = [...table.rows];
    const grid = rows.map((): (Element | undefined)[] => []);
    for (const [top, { cells }] of rows.entries()) {
      for (const cell of cells) {
        for (const block of cell.querySelectorAll(breaksLine)) {
          block.replaceWith(' ', ...block.childNodes, ' ');
        }
        let left = 0;
        while (grid[top]?.[left]) left += 1;
        for (const covered of grid.slice(top, top + (cell.rowSpan || 1))) {
          for (let step = 0; step < cell.colSpan; step += 1) covered[left + step] = cell;
        }
      }
    }
    if (grid.length === 1) grid.push([]);
    const width = Math.max(...grid.map((row) => row.length));
    for (const row of rows) row.remove();
    for (const [top, cells] of grid.entries()) {
      const row = table.insertRow();
      for (let left = 0; left < width; left += 1) {
        const cell = row.appendChild(body.ownerDocument.createElement(top ? 'td' : 'th'));
        // The first part of a merged cell takes all of its content.
        cell.append(...(cells[left]?.childNodes ?? []));
      }
    }
  }
  return body.innerHTML;
}
