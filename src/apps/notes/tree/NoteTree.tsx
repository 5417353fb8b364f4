/*
 * Flattens the notebook into a list of indented rows, of which only the first part is rendered. A
 * set of expanded ids decides which branches are walked, unless a filter is on: then all are. Rows
 * report clicks and drops back to the tree, which sends the moves and keeps the set up to date.
 * Whenever the current page or its ancestors change, those ancestors are expanded, so that its row
 * exists and can be scrolled to.
 */
import { ChevronDown, ChevronRight, Plus } from 'lucide-react';
import { memo, useCallback, useMemo, useState } from 'react';
import { Link } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { dragSource, useDropTarget } from '#/ui/gestures/dragAndDrop.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { listNoteAncestors } from '../ancestors.ts';
import { useMoveNote } from '../client.ts';
import { NoteIcon } from '../NoteIcon.tsx';
import { countChildNotes, listChildNotes } from '../notebook.ts';
import { notePath } from '../paths.ts';
import type { Notebook, NotebookEntry } from '../records.ts';
import styles from './NoteTree.module.css';

/**
 * Rows are dragged and accepted under this one type. The source and both kinds of drop target have
 * to use the same value.
 */
const type = 'application/ostrel-note';

interface NoteTreeProps {
  entries: Notebook;
  currentId: string | undefined;
  /** While it isn't empty, every page is expanded. */
  filter: string;
  onAddSubPage: (parentId: string) => void;
}

/** The page tree. A page dropped on another one becomes its sub-page. */
export function NoteTree({ entries, currentId, filter, onAddSubPage }: NoteTreeProps) {
  const { opened, toggle } = useOpenedPages(entries, currentId);
  const moving = useMoveNote();
  const { mutate: move } = moving;
  // A page dropped on itself stays where it is. Otherwise the new parent is expanded too, or the
  // moved page would vanish into a closed branch. The callback is memoized because every row gets
  // it.
  const moveUnder = useCallback(
    (id: string, parentId: string) => {
      if (id === parentId) return;
      move({ id, parentId });
      toggle(parentId, true);
    },
    [move, toggle],
  );
  // The section around the rows is a target of its own: a drop there takes the page out of its
  // parent.
  const top = useDropTarget({ type, onDrop: (id) => move({ id, parentId: null }) });
  const unfiltered = useMemo(
    () => (filter ? undefined : rowsOf(entries, (id) => opened.has(id))),
    [entries, filter, opened],
  );
  // Gives -1 while a filter is on, or when the current page has no row. The list has to know this
  // index because a row that isn't rendered can't be scrolled to.
  const reach = unfiltered?.findIndex(({ page }) => page.id === currentId) ?? -1;
  // While filtering, the number of entries stands in for the number of rows, as counting the rows
  // would mean building them all.
  const { shown, end } = useGrowingList((unfiltered ?? entries).length, { of: filter, reach });
  // Of thousands of matches, only those that are shown get sorted.
  const rows = unfiltered?.slice(0, shown) ?? rowsOf(entries, () => true, shown);

  return (
    <>
      <section
        className={styles.tree}
        aria-label="Page tree"
        data-over={top.over}
        {...top.handlers}
      >
        {rows.map((row) => (
          <TreeRow
            key={row.page.id}
            {...row}
            isCurrent={row.page.id === currentId}
            onToggle={toggle}
            onDrop={moveUnder}
            onAddSubPage={onAddSubPage}
          />
        ))}
        {end}
        {entries.length === 0 && <p className={styles.none}>No pages match.</p>}
      </section>
      <SaveFailure withoutReason saving={moving}>
        Could not move this page.
      </SaveFailure>
    </>
  );
}

/** The pages that the user has expanded, and the ancestors of the current page whenever that changes. */
function useOpenedPages(entries: Notebook, currentId: string | undefined) {
  // State is set during the render, so React starts over with the new set before it draws any
  // rows. The comparison with revealed ends that loop. For page c below a and b the chain is
  // "a,b,c": a and b open once, and the user may close them again until the chain changes, for
  // example by a move. Without a current page the chain is empty, like the initial value, and
  // nothing happens.
  const [opened, setOpened] = useState<ReadonlySet<string>>(new Set());
  const [revealed, setRevealed] = useState('');
  const above = listNoteAncestors(entries, currentId).map(({ id }) => id);
  const chain = [...above, currentId].join();
  if (chain !== revealed) {
    setRevealed(chain);
    setOpened(new Set([...opened, ...above]));
  }
  const toggle = useCallback(
    (id: string, open?: true) =>
      setOpened((before) => {
        // A copy, because React only sees a change when the set is a new one. Without open, delete
        // returns true for an expanded id and leaves it out, or false for a closed one, which is
        // then added. With open, the id is in the set afterwards in either case.
        const next = new Set(before);
        if (open || !next.delete(id)) next.add(id);
        return next;
      }),
    [],
  );
  return { opened, toggle };
}

interface Row {
  page: NotebookEntry;
  depth: number;
  /** Undefined for a page without sub-pages. */
  isOpen: boolean | undefined;
}

/**
 * Walks depth first, so each page is followed by its open sub-pages. All calls share one array, so
 * once it is full the outer loops stop as well. With most at 2, an open A with the child A1 and a
 * sibling B gives A at depth 0 and A1 at depth 1; B is left out.
 */
function rowsOf(entries: Notebook, standsOpen: (id: string) => boolean, most = Infinity): Row[] {
  const rows: Row[] = [];
  const addChildren = (parentId: string | null, depth: number) => {
    for (const page of listChildNotes(entries, parentId)) {
      if (rows.length >= most) return;
      const isOpen = countChildNotes(entries, page.id) ? standsOpen(page.id) : undefined;
      rows.push({ page, depth, isOpen });
      if (isOpen) addChildren(page.id, depth + 1);
    }
  };
  addChildren(null, 0);
  return rows;
}

interface TreeRowProps extends Row {
  isCurrent: boolean;
  onToggle: (id: string) => void;
  onDrop: (draggedId: string, id: string) => void;
  onAddSubPage: (id: string) => void;
}

/**
 * The memo works because page, depth and isOpen arrive as separate props: the row objects are
 * rebuilt on each walk, but these values can stay the same.
 */
const TreeRow = memo(function TreeRow({ page, depth, isOpen, isCurrent, ...steps }: TreeRowProps) {
  const { id, name } = page;
  const target = useDropTarget({ type, onDrop: (draggedId) => steps.onDrop(draggedId, id) });
  const Chevron = isOpen ? ChevronDown : ChevronRight;
  // The indent grows by 12 pixels a level from 8, so depth 2 gives 32, and stops at 104 from depth
  // 8 on. The link isn't draggable, as browsers would otherwise drag its address instead of the
  // row. The ref is a function outside the component, so React calls it when a row mounts or
  // becomes current, not on each render.
  return (
    <div
      ref={isCurrent ? bringOnView : undefined}
      className={styles.row}
      data-current={isCurrent || undefined}
      data-over={target.over}
      inert={isUnsaved(id)}
      {...dragSource(type, id)}
      {...target.handlers}
    >
      <Link
        to={notePath(id)}
        title={name}
        draggable={false}
        aria-current={isCurrent ? 'page' : undefined}
        style={{ paddingLeft: 8 + Math.min(depth, 8) * 12 }}
      >
        <NoteIcon page={page} />
        <span className={styles.name}>{name}</span>
      </Link>
      <IconButton
        className={styles.add}
        label={`Add sub-page to ${name}`}
        onClick={() => steps.onAddSubPage(id)}
      >
        <Plus size={14} aria-hidden="true" />
      </IconButton>
      {isOpen !== undefined && (
        <IconButton
          label={`${isOpen ? 'Collapse' : 'Expand'} ${name}`}
          aria-expanded={isOpen}
          onClick={() => steps.onToggle(id)}
        >
          <Chevron size={14} aria-hidden="true" />
        </IconButton>
      )}
    </div>
  );
});

/** Not `scrollIntoView`: that would also change where Tab continues. */
function bringOnView(row: HTMLElement | null): void {
  // Rows have to be direct children of the element that scrolls. React also calls this with null
  // when the row goes away.
  const tree = row?.parentElement;
  if (!row || !tree) return;
  // The smallest scroll position at which the whole row is in view. For a row of 30 at 600 in a
  // tree 310 high that is 320. From 0 the tree goes to 320, rounded up to 330; from 900 it goes
  // back to 600; from 450 it stays, as the row is in view already.
  const lowest = row.offsetTop + row.offsetHeight - tree.clientHeight;
  const top = Math.min(row.offsetTop, Math.max(lowest, tree.scrollTop));
  // Avoids showing half a row below the search box.
  tree.scrollTop = Math.ceil(top / row.offsetHeight) * row.offsetHeight;
}
