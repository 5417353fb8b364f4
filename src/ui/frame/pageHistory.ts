import { UNSAFE_createBrowserHistory as createBrowserHistory } from 'react-router';

/**
 * The browser's history as the router uses it, in which Back always leads to another page, and to
 * none that was left for good. What stands over a page on a phone has an entry of its own there, so
 * that Back closes it; for the router such an entry is the page's own.
 */
export function createPageHistory() {
  const history = createBrowserHistory({ v5Compat: true });
  const { push, replace } = history;

  history.push = (to, state) =>
    whenStill(() => {
      const { pathname, href } = window.location;
      const next = history.createURL(to);
      const { usr, before } = entryState();
      // The second half of a double press leads to where its first half is still going.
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
      // All entries of a page that is left for good go, and where it was opened from is no second one.
      const returns = pathname === before.path;
      const steps = returns ? before.steps : before.steps - 1;
      if (leaves && steps) {
        stepBack(steps);
        // The page before is found as it was left, unless it is to show or say something.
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
  /** What the router keeps for the page. */
  usr: unknown;
  /** The path of the page to which Back leads, if any, and how many entries it is away. */
  before: { path?: string | undefined; steps: number };
  /** Which entry over its page this is, counted from 1; the page's own is 0. */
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

/** What waits until the history has stepped back, which it does a little later. */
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
    // Where the browser has no such step, it says nothing: the next press must still lead on.
    setTimeout(() => waiting === later && goOn(), 3000);
  });
}

function goOn(): void {
  const later = waiting ?? [];
  waiting = undefined;
  skipOldEntries();
  for (const run of later) whenStill(run);
}

/** How to close each thing that stands over the page, the topmost last. */
const overPage: (() => void)[] = [];
/** How many of them have an entry. */
let entries = 0;

/** What stands over the page goes with it, or else gets its entries anew. */
function stepBackToPage(staysOpen = false): void {
  if (!staysOpen) overPage.length = 0;
  entries = 0;
  stepBack(entryOverPage());
  setTimeout(matchEntries);
}

/** Leaves what stands over the page, and waits until the history stands at the page's own entry. */
export function backFromDialog(): Promise<void> {
  if (entryOverPage()) stepBackToPage();
  return new Promise((goOn) => whenStill(goOn));
}

/** Gives what is opened over the page an entry, and the function that takes it back. */
export function addEntryOverPage(close: () => void): () => void {
  overPage.push(close);
  queueMicrotask(matchEntries);
  return () => {
    const place = overPage.indexOf(close);
    if (place >= 0) overPage.splice(place, 1);
    // A dialog that takes this one's place at once takes its entry too.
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
    // Who closed it may have gone on already.
    const isOnView = entryOverPage() === entries;
    entries = overPage.length;
    if (steps && isOnView) stepBack(steps);
  });
}

/** Follows the steps through the history, for as long as the page is there. */
export function followHistory(): () => void {
  const follow = () => {
    const onView = entryOverPage();
    if (onView < entries) {
      entries = onView;
      for (const close of overPage.slice(onView)) close();
      // One that is saving stays, and gets its entry back.
      setTimeout(matchEntries);
    }
    goOn();
  };
  skipOldEntries();
  window.addEventListener('popstate', follow);
  return () => window.removeEventListener('popstate', follow);
}

/** What was open over the page before a reload, or before the user went on, has left its entry behind. */
function skipOldEntries(): void {
  whenStill(() => {
    const old = entryOverPage() - entries;
    if (old > 0) stepBack(old);
  });
}
