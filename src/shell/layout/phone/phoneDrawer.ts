import { useState, useSyncExternalStore } from 'react';
import { randomId } from '#/platform/randomId.ts';
import type { SheetLevel } from '#/ui/app/app.ts';

interface DrawerView {
  levels: readonly SheetLevel[];
  /** How the last level came into view. */
  direction: 'push' | 'pop';
}

/** A sheet's levels, open for as long as it is drawn. Back past the first one calls `onClose`. */
export function usePhoneDrawer(firstLevels: readonly SheetLevel[], onClose: () => void) {
  const [drawer] = useState(() => new PhoneDrawer(firstLevels, onClose));
  const view = useSyncExternalStore(drawer.subscribe, () => drawer.view);
  return { drawer, ...view };
}

/**
 * Keeps the levels as entries of the browser's history, so that the phone's Back button walks
 * through them and finally closes the sheet. Each entry carries the state of the page below, which
 * for the router never changes.
 */
class PhoneDrawer {
  view: DrawerView;
  private readonly onClose: () => void;
  private readonly token = randomId();
  private readonly readers = new Set<() => void>();
  /** How many history entries the drawer has pushed and not yet left. */
  private depth = 0;
  private afterClose: (() => void) | null = null;

  constructor(firstLevels: readonly SheetLevel[], onClose: () => void) {
    this.view = { levels: firstLevels, direction: 'push' };
    this.onClose = onClose;
  }

  subscribe = (tell: () => void) => {
    this.readers.add(tell);
    if (this.depth === 0) this.open();
    return () => {
      this.readers.delete(tell);
      // Drawn again at once, the drawer keeps its entries.
      queueMicrotask(() => {
        if (this.readers.size === 0) this.abandon();
      });
    };
  };

  push(level: SheetLevel): void {
    if (this.depth > 0 && !this.afterClose) this.pushEntry([...this.view.levels, level]);
  }

  back(): void {
    window.history.back();
  }

  /** Takes the drawer's entries back out of the history, then runs `then`. */
  close(then = this.onClose): void {
    if (this.depth === 0 || this.afterClose) return;
    this.afterClose = then;
    // A navigation may have been pushed on top of the drawer's own entries.
    window.history.go(-this.depth - (this.levelsOfEntry() ? 0 : 1));
  }

  private open(): void {
    const { levels } = this.view;
    for (const index of levels.keys()) this.pushEntry(levels.slice(0, index + 1));
    window.addEventListener('popstate', this.followHistory);
  }

  private abandon(): void {
    if (this.depth === 0 || this.afterClose) return;
    window.history.go(-this.depth);
    this.end();
  }

  private followHistory = () => {
    const levels = this.levelsOfEntry();
    if (levels && this.afterClose) {
      // A dialog over the sheet led to another page, and its entry was one more to leave.
      window.history.go(-levels.length);
    } else if (levels) {
      this.depth = levels.length;
      this.show({ levels, direction: 'pop' });
    } else {
      this.end();
      (this.afterClose ?? this.onClose)();
    }
  };

  private end(): void {
    this.depth = 0;
    window.removeEventListener('popstate', this.followHistory);
  }

  private pushEntry(levels: readonly SheetLevel[]): void {
    const state = { ...window.history.state, drawerToken: this.token, drawerLevels: levels };
    window.history.pushState(state, '');
    this.depth = levels.length;
    this.show({ levels, direction: 'push' });
  }

  private levelsOfEntry(): readonly SheetLevel[] | null {
    const { state } = window.history;
    return state?.drawerToken === this.token ? state.drawerLevels : null;
  }

  private show(view: DrawerView): void {
    this.view = view;
    for (const tell of this.readers) tell();
  }
}
