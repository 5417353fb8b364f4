/*
 * Draws tasks in a list with a checkbox and lets Enter in a ticked task continue with an unticked
 * one. The node's checked attribute decides what is shown: a click on the box dispatches a change
 * to it, and update copies the attribute back to the box, which also covers undo. When an item
 * turns from plain to task or back, update returns false and the editor builds a new view.
 */
import type { Node } from '@milkdown/kit/prose/model';
import { splitListItem } from '@milkdown/kit/prose/schema-list';
import { Plugin } from '@milkdown/kit/prose/state';
import type { NodeViewConstructor } from '@milkdown/kit/prose/view';
import styles from './body.module.css';

/** A task has a checkbox before its text that isn't part of the text. */
export const taskBoxes = () => new Plugin({ props: { nodeViews: { list_item: listItemView } } });

/** Enter in a completed task starts an open one; the editor would copy the tick. */
export const nextTaskIsOpen = () =>
  new Plugin({
    props: {
      handleKeyDown: ({ state, dispatch }, { key, shiftKey }) => {
        const { $from, $to } = state.selection;
        const item = $from.depth > 1 ? $from.node(-1) : undefined;
        if (key !== 'Enter' || shiftKey || !item?.attrs.checked) return false;
        if ($from.parent.type.name !== 'paragraph' || !$from.parent.content.size) return false;
        // With the cursor before the text, the split leaves an empty item above and moves the text
        // down, so the tick goes with the text and the upper item is the one to clear.
        const isBeforeText = $to.pos === $from.start(-1) + 1;
        return splitListItem(item.type)(state, (tr) => {
          const inNewTask = isBeforeText ? $from : tr.selection.$from;
          dispatch(tr.setNodeAttribute(inNewTask.before(-1), 'checked', false));
        });
      },
    },
  });

/**
 * An open task holds false, so a test for truth would take it for a plain item.
 */
const isTask = (node: Node) => typeof node.attrs.checked === 'boolean';

const listItemView: NodeViewConstructor = (item, view, getPosition) => {
  const dom = document.createElement('li');
  if (!isTask(item)) {
    return { dom, contentDOM: dom, update: (node) => node.type === item.type && !isTask(node) };
  }

  const label = dom.appendChild(document.createElement('label'));
  const box = label.appendChild(document.createElement('input'));
  const contentDOM = dom.appendChild(document.createElement('div'));
  dom.className = styles.task ?? '';
  label.contentEditable = 'false';
  box.type = 'checkbox';
  box.addEventListener('change', () => {
    // Asked at each change, because edits further up move the item. It is undefined once the view
    // has left the document.
    const position = getPosition();
    if (position === undefined) return;
    view.dispatch(view.state.tr.setNodeAttribute(position, 'checked', box.checked));
    // Not the text: that would open a phone's keyboard. Undo works from the checkbox too.
    box.focus();
  });

  const update = (node: Node) => {
    if (node.type !== item.type || !isTask(node)) return false;
    box.checked = node.attrs.checked;
    box.ariaLabel = `Task: ${node.textBetween(0, node.content.size, ' ')}`;
    return true;
  };
  update(item);

  return {
    dom,
    contentDOM,
    update,
    ignoreMutation: ({ target }) => label.contains(target),
    stopEvent: (event) => {
      const isShortcut = event instanceof KeyboardEvent && (event.ctrlKey || event.metaKey);
      return (event.target === box || event.target === label) && !isShortcut;
    },
  };
};
