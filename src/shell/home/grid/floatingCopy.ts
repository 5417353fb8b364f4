import styles from './floatingCopy.module.css';

/** Lays a copy of a widget over it, as it is drawn: its content isn't drawn and read a second time. */
export function floatingCopy(widget: HTMLElement): HTMLElement {
  const copy = document.createElement('div');
  copy.className = styles.copy ?? '';
  copy.setAttribute('aria-hidden', 'true');
  if (widget.firstElementChild) copy.append(widget.firstElementChild.cloneNode(true));
  layOver(copy, widget);
  // Outside the grid, which would have to be laid out anew.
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
