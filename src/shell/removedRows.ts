import { rest } from '#/ui/page/rest.ts';
import { isSamePlace } from './samePlace.ts';
import { holdPageAt, letPageGo, placeOnPage } from './steadyPage.ts';

const layers = '[role=menu], [role=listbox], [role$=dialog]';
const controls = 'a, button, input, label, summary';

/**
 * A row that a press removes leaves its room until no press has come for two seconds. So the rows below stay
 * in place, and the next press hits the one that it was meant for. Only who goes on pressing in one place wants
 * the row that would have moved up there.
 */
export function keepRoomOfRemovedRows(): void {
  /** All elements around the presses since the last rest. */
  const pressed = new Set<EventTarget>();
  /** Those around the last press on the page itself: it may have opened the menu or the question. */
  let opener: EventTarget[] = [];
  /** Those around the last press and its opener, with their places on the page. */
  let places = new Map<EventTarget, number>();
  /** By the row that was there. */
  const rooms = new Map<Node | null, HTMLElement>();
  let resting: ReturnType<typeof setTimeout> | undefined;
  /** The last press on the page, and in each menu or dialog: after a choice there, one goes on where one was. */
  const last = new Map<Element | null, MouseEvent>();

  const observer = new MutationObserver((changes) => {
    // What comes late takes the place of what was there.
    close((room) => changes.some((change) => addsBeside(change, room)));
    const removals = changes.flatMap(removalOf);
    // Others may go with a pressed row, but not if the last press was elsewhere, on a filter for example.
    const pressedIn = removals.filter(({ row }) => pressed.has(row)).map(({ list }) => list);
    const lists = new Set(pressedIn.filter((list) => places.has(list)));
    // The last one first: each stood before one that is there again.
    for (const removal of removals.reverse()) {
      const { row, list } = removal;
      removal.after = rooms.get(removal.after) ?? removal.after;
      const isKept = pressed.has(row) || lists.has(list);
      const neighbour = isKept && neighbourOf(removal);
      if (!neighbour) continue;
      const room = leaveRoom(removal);
      rooms.set(row, room);
      const place = places.get(row);
      if (place === undefined) continue;
      // Not the room: the row comes back if its removal is refused.
      holdPageAt(neighbour, place + placeOnPage(neighbour) - placeOnPage(room));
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
    const place = placeOnPage(room);
    next.after(...passed);
    holdPageAt(next, place);
    observer.takeRecords();
  };
  const waitForRest = () => {
    clearTimeout(resting);
    resting = setTimeout(() => {
      observer.disconnect();
      letPageGo();
      close();
      pressed.clear();
      last.clear();
      resting = undefined;
    }, rest);
  };
  const note = (event: Event) => {
    const { target } = event;
    if (!(target instanceof Element)) return;
    if (!resting) observer.observe(document.body, { childList: true, subtree: true });
    waitForRest();
    const path = event.composedPath();
    if (!target.closest(layers)) opener = path;
    places = new Map();
    for (const element of [...path, ...opener]) {
      pressed.add(element);
      if (element instanceof Element) places.set(element, placeOnPage(element));
    }
  };
  const press = (event: MouseEvent) => {
    note(event);
    const { target, detail: clicks } = event;
    // Keys and programs click without a place.
    if (!(target instanceof Element) || !clicks) return;
    const layer = target.closest(layers);
    const before = last.get(layer);
    last.set(layer, event);
    if (!before || !isSamePlace(before, event)) return;
    const room = [...rooms.values()].find((one) => target.contains(one) && isAt(one, event));
    if (!room) return;
    fill(room);
    document.elementFromPoint(event.x, event.y)?.closest<HTMLElement>(controls)?.click();
  };
  addEventListener('pointerdown', () => resting && waitForRest(), true);
  // What is typed takes its room from the rows below it.
  addEventListener('input', letPageGo, true);
  // Swipes, long presses and the right button don't click.
  for (const type of ['pointerup', 'contextmenu']) addEventListener(type, note, true);
  addEventListener('click', press, true);
}

function isAt(room: Element, { x, y }: MouseEvent): boolean {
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
  // An editor would take the room for something typed, and what opened above the page is no row. A cell that
  // goes alone takes its whole column along.
  if (target === document.body || (target as HTMLElement).isContentEditable) return [];
  if (row instanceof HTMLTableCellElement) return [];
  return [{ row, list: target, before: previousSibling, after: nextSibling }];
}

/** A row beside one that is gone, if their list goes on and nothing has come in its place. */
function neighbourOf({ row, list, before, after }: Removal): HTMLElement | undefined {
  if (!list.isConnected || (after && after.parentNode !== list)) return undefined;
  if ((after ? after.previousSibling : list.lastChild) !== before) return undefined;
  const isRow = (other: Node | null) => other instanceof HTMLElement && isAlike(other, row);
  return [after, before].find(isRow) as HTMLElement | undefined;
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
