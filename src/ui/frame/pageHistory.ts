import { UNSAFE_createBrowserHistory as createBrowserHistory } from 'react-router';

/**
 * The browser's history for the router. Back always leads to another page, and never to one that was
 * left for good. On a phone, anything open above a page has its own entry, so that Back closes it; to
 * the router, such an entry is the page's own.
 */
export function createPageHistory() {
  const history = createBrowserHistory({ v5Compat: true });
  const { push, replace } = history;

  history.push = (to, state) =>
    whenStill(() => {
      const { pathname, href } = window.location;
      const next = history.createURL(to);
      const { usr, before } = entryState();
      // The second press of a double click leads to where the first is already going.
      const isThere = next.href === href && JSON.stringify(usr) === JSON.stringify(state ?? null);
      if (isThere) return history.replace(to, state);
      const leaves = next.pathname !== pathname;
      const over = entryOverPage();
      if (leaves && over) {
        stepBackToPage();
        return history.push(to, state);
      }
      push(to, state);
      const steps = leaves ? 1 : before.steps + over + 1;
      changeEntry({ before: { path: leaves ? pathname : before.path, steps } });
    });

  history.replace = (to, state) =>
    whenStill(() => {
      const { pathname, search, hash } = history.createURL(to);
      const { before } = entryState();
      const leaves = pathname !== window.location.pathname;
      if (entryOverPage()) {
        stepBackToPage(!leaves);
        return history.replace(to, state);
      }
      // Removes all entries of a page left for good, and adds no second entry for the page it came
      // from.
      const returns = pathname === before.path;
      const steps = returns ? before.steps : before.steps - 1;
      if (leaves && steps) {
        stepBack(steps);
        // The previous page is as it was left, unless the new location has something of its own to
        // show.
        if (!returns || search || hash || state) history.replace(to, state);
        return;
      }
      replace(to, state);
      changeEntry({ before });
    });

  history.go = (steps) => stepBack(-steps);
  return history;
}

interface EntryState {
  /** The router's own state for the page. */
  usr: unknown;
  /** The path of the page that Back leads to, if any, and how many entries away it is. */
  before: { path?: string | undefined; steps: number };
  /** The number of this entry above its page, from 1; the page's own entry is 0. */
  overPage: number;
}

const entryState = (): EntryState => ({
  usr: null,
  before: { steps: 1 },
  overPage: 0,
  ...window.history.state,
});
const entryOverPage = () => entryState().overPage;
const changeEntry = (change: Partial<EntryState>) =>
  window.history.replaceState({ ...window.history.state, ...change }, '');

/** Calls that wait until the history has stepped back, which happens asynchronously. */
let waiting: (() => void)[] | undefined;

function whenStill(run: () => void): void {
  if (waiting) waiting.push(run);
  else run();
}

function stepBack(steps: number): void {
  whenStill(() => {
    const later: (() => void)[] = [];
    waiting = later;
    window.history.go(-steps);
    // The browser sends no event if there is no such entry: the next navigation must still work. On a
    // busy device the event may also come later.
    setTimeout(() => waiting === later && goOn(), 3000);
  });
}

function goOn(first = () => {}): void {
  const later = waiting ?? [];
  waiting = undefined;
  for (const run of [first, ...later]) whenStill(run);
}

/** How to close each thing open above the page, the topmost last. */
const overPage: (() => void)[] = [];
/** How many of them have a history entry. */
let entries = 0;

/** Anything open above the page closes with it, or gets new entries if it stays open. */
function stepBackToPage(staysOpen = false): void {
  if (!staysOpen) overPage.length = 0;
  entries = 0;
  stepBack(entryOverPage());
  setTimeout(matchEntries);
}

/** Leaves anything open above the page, and resolves when the history is at the page's own entry. */
export function backFromDialog(): Promise<void> {
  if (entryOverPage()) stepBackToPage();
  return new Promise((goOn) => whenStill(goOn));
}

/** Adds a history entry for something opened above the page. Returns the function that removes it. */
export function addEntryOverPage(close: () => void): () => void {
  overPage.push(close);
  queueMicrotask(matchEntries);
  return () => {
    const place = overPage.indexOf(close);
    if (place >= 0) overPage.splice(place, 1);
    // A dialog that immediately replaces this one also takes over its entry.
    queueMicrotask(matchEntries);
  };
}

function matchEntries(): void {
  whenStill(() => {
    while (entries < overPage.length) {
      entries += 1;
      window.history.pushState({ ...window.history.state, overPage: entries }, '');
    }
    const steps = entries - overPage.length;
    // The user may have navigated on already.
    const isOnView = entryOverPage() === entries;
    entries = overPage.length;
    if (steps && isOnView) stepBack(steps);
  });
}

/** Follows steps through the history. Returns the function that stops it. */
export function followHistory(): () => void {
  const follow = () => {
    const onView = entryOverPage();
    if (onView < entries) {
      entries = onView;
      for (const close of overPage.slice(onView)) close();
      // A dialog that is saving stays open, and gets its entry back.
      setTimeout(matchEntries);
    }
    goOn(skipOldEntries);
  };
  skipOldEntries();
  window.addEventListener('popstate', follow);
  return () => window.removeEventListener('popstate', follow);
}

/** Skips entries of anything that was open above the page before a reload or a navigation. */
function skipOldEntries(): void {
  whenStill(() => {
    const old = entryOverPage() - entries;
    if (old > 0) stepBack(old);
  });
}
