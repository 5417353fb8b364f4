/** In milliseconds. */
const rest = 2000;

const layers = '[role=menu], [role=listbox], [role$=dialog]';
const controls = 'a, button, input, label, summary';

/**
 * A row that a press removes leaves its room until no press has come for two seconds. So the rows below stay
 * in place, and the next press hits the one that it was meant for. A press in the empty room is meant for the
 * row that would have moved up.
 */
export function keepRowsInPlace(): void {
  /** All elements around what was pressed. */
  let pressed = new Set<EventTarget>();
  /** The same for the last press on the page itself: it may have opened the menu or the question. */
  let opener: EventTarget[] = [];
  /** By the row that was there. */
  const rooms = new Map<Node | null, HTMLElement>();
  let timer: ReturnType<typeof setTimeout> | undefined;

  const observer = new MutationObserver((changes) => {
    // What comes late takes the place of what was there.
    close((room) => changes.some((change) => addsBeside(change, room)));
    const removals = changes.flatMap(removalOf);
    const lists = new Set(removals.filter(({ row }) => pressed.has(row)).map(({ list }) => list));
    // The last one first: each stood before one that is there again.
    for (const { row, list, before, after } of removals.reverse()) {
      const removal = { row, list, before, after: rooms.get(after) ?? after };
      if (lists.has(list) && isMissing(removal)) rooms.set(row, leaveRoom(removal));
    }
    observer.takeRecords();
  });
  const close = (isMeant: (room: Element) => boolean = () => true) => {
    for (const [row, room] of rooms) {
      if (!isMeant(room)) continue;
      room.remove();
      rooms.delete(row);
    }
    observer.takeRecords();
  };
  const holdOn = () => {
    clearTimeout(timer);
    timer = setTimeout(() => {
      observer.disconnect();
      close();
      pressed = new Set();
      timer = undefined;
    }, rest);
  };
  const press = (event: MouseEvent) => {
    const { target, clientX, clientY } = event;
    if (!(target instanceof Element)) return;
    if (!timer) observer.observe(document.body, { childList: true, subtree: true });
    holdOn();
    if (!target.closest(layers)) opener = event.composedPath();
    for (const element of [...event.composedPath(), ...opener]) pressed.add(element);
    if (![...rooms.values()].some((room) => room === target)) return;
    close();
    const next = document.elementFromPoint(clientX, clientY)?.closest<HTMLElement>(controls);
    next?.click();
  };
  addEventListener('pointerdown', () => timer && holdOn(), true);
  addEventListener('click', press, true);
}

const addsBeside = ({ addedNodes, previousSibling, nextSibling }: MutationRecord, room: Element) =>
  Boolean(addedNodes[0]?.isConnected) && [previousSibling, nextSibling].includes(room);

interface Removal {
  row: HTMLElement;
  list: Node;
  before: Node | null;
  after: Node | null;
}

function removalOf({ target, removedNodes, previousSibling, nextSibling }: MutationRecord) {
  const [row] = removedNodes;
  if (!(row instanceof HTMLElement) || row.isConnected) return [];
  // An editor would take the room for something typed.
  if (target instanceof HTMLElement && target.isContentEditable) return [];
  return [{ row, list: target, before: previousSibling, after: nextSibling }];
}

/** Whether a row is gone from a list that goes on, and nothing has come in its place. */
function isMissing({ row, list, before, after }: Removal): boolean {
  if (!list.isConnected || (after && after.parentNode !== list)) return false;
  if ((after ? after.previousSibling : list.lastChild) !== before) return false;
  return [before, after].some((other) => other instanceof HTMLElement && isAlike(other, row));
}

const isAlike = (one: HTMLElement, other: HTMLElement) =>
  one.tagName === other.tagName && one.classList[0] === other.classList[0];

/** Puts an empty element of the same size in the place of a row. */
function leaveRoom({ row, list, after }: Removal): HTMLElement {
  list.insertBefore(row, after);
  const { width, height } = getComputedStyle(row);
  const room = document.createElement(row.tagName);
  room.className = row.className;
  room.ariaHidden = 'true';
  if (row.matches(controls)) room.tabIndex = -1;
  Object.assign(room.style, { width, height, flex: 'none', opacity: 0, animation: 'none' });
  row.replaceWith(room);
  return room;
}
