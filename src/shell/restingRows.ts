/** In milliseconds. */
const rest = 2000;
/** In px: presses this near to each other are made in one place. */
const drift = 20;

const layers = '[role=menu], [role=listbox], [role$=dialog]';
const controls = 'a, button, input, label, summary';

/**
 * A row that a press removes leaves its room until no press has come for two seconds. So the rows below stay
 * in place, and the next press hits the one that it was meant for. Only who goes on pressing in one place wants
 * the row that would have moved up there, or the one that "Move down" has taken from there: its neighbour's
 * button would only move it back.
 */
export function keepRowsInPlace(): void {
  /** All elements around what was pressed. */
  let pressed = new Set<EventTarget>();
  /** The same for the last press on the page itself: it may have opened the menu or the question. */
  let opener: EventTarget[] = [];
  /** The same for the last press, with its opener. */
  let around: EventTarget[] = [];
  /** By the row that was there. */
  const rooms = new Map<Node | null, HTMLElement>();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let last: Press | undefined;
  /** How far from the top of the page the pressed elements were, by element. */
  let places = new Map<EventTarget, number>();
  /** The last room, and where it belongs. */
  let kept: { room: HTMLElement; place: number } | undefined;

  /** What a removal changes above its list, such as a sum or a notice, moves no row either. */
  const keepPlace = () => {
    if (!kept?.room.isConnected) return;
    const place = placeOf(kept.room);
    if (place !== kept.place) scrollBy({ top: place - kept.place, behavior: 'instant' });
    kept.place = place;
  };
  const resizes = new ResizeObserver(keepPlace);

  const observer = new MutationObserver((changes) => {
    // What comes late takes the place of what was there.
    close((room) => changes.some((change) => addsBeside(change, room)));
    const removals = changes.flatMap(removalOf);
    // Others may go with a pressed row, but not if the last press was elsewhere, on a filter for example.
    const pressedIn = removals.filter(({ row }) => pressed.has(row)).map(({ list }) => list);
    const lists = new Set(pressedIn.filter((list) => around.includes(list)));
    // The last one first: each stood before one that is there again.
    for (const { row, list, before, after } of removals.reverse()) {
      const removal = { row, list, before, after: rooms.get(after) ?? after };
      const isKept = pressed.has(row) || lists.has(list);
      if (!isKept || !isMissing(removal)) continue;
      const room = leaveRoom(removal);
      rooms.set(row, room);
      const place = places.get(row);
      if (place === undefined || !scrollsWithPage(room)) continue;
      kept = { room, place };
      resizes.observe(document.body);
      // The browser would keep something else in place, if it is further up.
      document.documentElement.style.overflowAnchor = 'none';
    }
    keepPlace();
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
  /**
   * Moves the next row up into a room, by moving the room below it. Nothing else moves: without the room, a
   * dialog would be lower, and have something else in this place.
   */
  const fill = (room: HTMLElement) => {
    const all = new Set<Element | null>(rooms.values());
    const passed: Element[] = [];
    let next: Element | null = room;
    for (; next && all.has(next); next = next.nextElementSibling) passed.push(next);
    if (!next || !isAlike(next, room)) return;
    next.after(...passed);
    kept = undefined;
    observer.takeRecords();
  };
  const holdOn = () => {
    clearTimeout(timer);
    timer = setTimeout(() => {
      observer.disconnect();
      resizes.disconnect();
      document.documentElement.style.overflowAnchor = '';
      close();
      pressed = new Set();
      last = undefined;
      timer = undefined;
    }, rest);
  };
  const note = (event: Event) => {
    const { target } = event;
    if (!(target instanceof Element)) return;
    if (!timer) observer.observe(document.body, { childList: true, subtree: true });
    holdOn();
    if (!target.closest(layers)) opener = event.composedPath();
    around = [...event.composedPath(), ...opener];
    for (const element of around) pressed.add(element);
    places = new Map(around.map((element) => [element, placeOf(element)]));
  };
  const press = (event: MouseEvent) => {
    const { target, x, y } = event;
    if (!(target instanceof Element)) return;
    note(event);
    // Keys and programs click without a place.
    if (!event.detail) return;
    const again = last && Math.hypot(x - last.x, y - last.y) < drift ? last : undefined;
    const moved = again && hasPassedNeighbour(again) ? again.control : null;
    last = pressOf(moved ?? target, x, y);
    if (moved && !moved.contains(target)) {
      event.preventDefault();
      event.stopImmediatePropagation();
      moved.focus({ preventScroll: true });
      moved.click();
      return;
    }
    const room = [...rooms.values()].find((one) => target.contains(one) && isAt(one, x, y));
    if (again && room) {
      fill(room);
      document.elementFromPoint(x, y)?.closest<HTMLElement>(controls)?.click();
    }
  };
  addEventListener('pointerdown', () => timer && holdOn(), true);
  const type = () => {
    // What is typed takes its room from the rows below it.
    kept = undefined;
  };
  addEventListener('input', type, true);
  // Swipes, long presses and the right button don't click.
  for (const type of ['pointerup', 'contextmenu']) addEventListener(type, note, true);
  addEventListener('click', press, true);
}

const placeOf = (element: EventTarget): number =>
  element instanceof Element ? element.getBoundingClientRect().top + scrollY : 0;

/** Not so in a dialog, the sidebar or a notice that stays on view. */
function scrollsWithPage(element: Element): boolean {
  const { position, overflowY } = getComputedStyle(element);
  if (/fixed|sticky/.test(position) || /auto|scroll/.test(overflowY)) return false;
  return !element.parentElement || scrollsWithPage(element.parentElement);
}

interface Press {
  x: number;
  y: number;
  control: HTMLElement | null;
  /** All elements around it, each between its neighbours. */
  rows: { row: Element; before: Element | null; after: Element | null }[];
}

function pressOf(target: Element, x: number, y: number): Press {
  const control = target.closest<HTMLElement>(controls);
  const rows: Press['rows'] = [];
  for (let row: Element | null = control; row; row = row.parentElement) {
    rows.push({ row, before: row.previousElementSibling, after: row.nextElementSibling });
  }
  return { x, y, control, rows };
}

const hasPassedNeighbour = ({ rows }: Press) =>
  rows.some(({ row, before, after }) => isBefore(row, before) || isBefore(after, row));

function isBefore(one: Element | null, other: Element | null): boolean {
  if (!one?.isConnected || one.parentNode !== other?.parentNode) return false;
  return Boolean(one.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING);
}

function isAt(room: Element, x: number, y: number): boolean {
  const { left, right, top, bottom } = room.getBoundingClientRect();
  return x >= left && x <= right && y >= top && y <= bottom;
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
  // An editor would take the room for something typed, and what opened above the page is no row.
  if (target === document.body || (target as HTMLElement).isContentEditable) return [];
  return [{ row, list: target, before: previousSibling, after: nextSibling }];
}

/** Whether a row is gone from a list that goes on, and nothing has come in its place. */
function isMissing({ row, list, before, after }: Removal): boolean {
  if (!list.isConnected || (after && after.parentNode !== list)) return false;
  if ((after ? after.previousSibling : list.lastChild) !== before) return false;
  return [before, after].some((other) => other instanceof HTMLElement && isAlike(other, row));
}

const isAlike = (one: Element, other: Element) =>
  one.tagName === other.tagName && one.classList[0] === other.classList[0];

/** Puts an empty element of the same size in the place of a row. */
function leaveRoom({ row, list, after }: Removal): HTMLElement {
  list.insertBefore(row, after);
  const { width, height } = getComputedStyle(row);
  const room = document.createElement(row.tagName);
  room.className = row.className;
  room.ariaHidden = 'true';
  if (row.matches(controls)) room.tabIndex = -1;
  const look = { opacity: 0, animation: 'none', pointerEvents: 'none' };
  Object.assign(room.style, { width, height, flex: 'none', ...look });
  row.replaceWith(room);
  return room;
}
