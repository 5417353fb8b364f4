import styles from './floatingCopy.module.css';

/** Puts a copy of a widget's DOM over it, which avoids rendering the widget and loading its data again. */
export function floatingCopy(widget: HTMLElement): HTMLElement {
  const copy = document.createElement('div');
  copy.className = styles.copy ?? '';
  copy.setAttribute('aria-hidden', 'true');
  if (widget.firstElementChild) copy.append(widget.firstElementChild.cloneNode(true));
  layOver(copy, widget);
  // Outside the grid, to avoid a new layout of it.
  document.body.append(copy);
  return copy;
}

export function layOver(copy: HTMLElement, widget: HTMLElement): void {
  const { left, top, width, height } = widget.getBoundingClientRect();
  Object.assign(copy.style, {
    left: `${left}px`,
    top: `${top}px`,
    width: `${width}px`,
    height: `${height}px`,
  });
}
