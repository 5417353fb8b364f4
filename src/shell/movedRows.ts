import { rest } from '#/ui/page/rest.ts';
import { isSamePlace } from './samePlace.ts';

/**
 * "Move down" takes its own row from under the finger, and the button of the neighbour that has come there would
 * only move it back. So whoever goes on pressing in one place presses the button of the same row.
 */
export function followMovedRows(): void {
  let last: Press | undefined;
  const press = (event: MouseEvent) => {
    const { target, detail: clicks } = event;
    // Keys and programs click without a place.
    if (!(target instanceof Element) || !clicks) return;
    const moved = last && isPressedAgain(last, event) && hasPassedNeighbour(last) && last.control;
    // At the end of the list, the row stays where it is: it is still the one that is pressed.
    last = last && moved ? { ...last, event } : pressOf(event, target);
    if (!moved || moved.contains(target)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    moved.focus({ preventScroll: true });
    moved.click();
  };
  addEventListener('click', press, true);
}

interface Press {
  event: MouseEvent;
  control: HTMLElement | null;
  /** All elements around it, each between its neighbours. */
  rows: { row: Element; before: Element | null; after: Element | null }[];
}

function pressOf(event: MouseEvent, target: Element): Press {
  const control = target.closest<HTMLElement>('a, button, input, label, summary');
  const rows: Press['rows'] = [];
  for (let row: Element | null = control; row; row = row.parentElement) {
    rows.push({ row, before: row.previousElementSibling, after: row.nextElementSibling });
  }
  return { event, control, rows };
}

const isPressedAgain = (last: Press, next: MouseEvent) =>
  next.timeStamp - last.event.timeStamp < rest && isSamePlace(last.event, next);

const hasPassedNeighbour = ({ rows }: Press) =>
  rows.some(({ row, before, after }) => isBefore(row, before) || isBefore(after, row));

function isBefore(one: Element | null, other: Element | null): boolean {
  if (!one?.isConnected || one.parentNode !== other?.parentNode) return false;
  return Boolean(one.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING);
}
