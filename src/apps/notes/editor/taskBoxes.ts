import type { Node } from '@milkdown/kit/prose/model';
import { Plugin } from '@milkdown/kit/prose/state';
import type { NodeViewConstructor } from '@milkdown/kit/prose/view';
import styles from './body.module.css';

/** A task has a box before its text, which is no part of that text. */
export const taskBoxes = () => new Plugin({ props: { nodeViews: { list_item: listItemView } } });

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
    const position = getPosition();
    if (position === undefined) return;
    view.dispatch(view.state.tr.setNodeAttribute(position, 'checked', box.checked));
    // Not the text, which would bring up a phone's keyboard; Undo reaches the editor from here too.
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
