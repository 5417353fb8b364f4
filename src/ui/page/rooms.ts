import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { createContext, type RefCallback, useCallback, useContext, useState } from 'react';
import * as z from 'zod/mini';
import { isReadingFirst } from '#/api/queryCache.ts';
import { getAccessToken, userIdOf } from '#/api/tokens.ts';
import type { KeyValueStore } from '#/platform/platform.ts';
import { createPlatformStore } from '#/platform/platformStore.ts';
import { readStored } from '#/platform/readStored.ts';
import { currentDeviceClass } from '#/ui/kit/useDeviceClass.ts';

/** The route of the visible screen, such as "/medicine/:id": the pages of all records share one. */
export const ScreenContext = createContext('');

/** An element, or a fragment with several. */
interface Contents {
  getClientRects(): Iterable<DOMRect>;
}

interface Room {
  /** In pixels, the height of the contents when this device last showed them; undefined before that. */
  height: number | undefined;
  /** A `ref` for the contents. */
  contents: RefCallback<Contents>;
}

/**
 * Reserves the space that the contents took last time while they are loading, so that nothing below
 * moves when they appear. `name` distinguishes it from other reserved spaces on the screen.
 */
export function useRoom(name: string): Room {
  const rooms = useRooms((state) => state.rooms);
  const cache = useQueryClient();
  // Only once: a screen calls this hook dozens of times, and the media queries are slow.
  const [device] = useState(currentDeviceClass);
  const key = `${device} ${useContext(ScreenContext)} ${name}`;
  const contents = useCallback(
    (shown: Contents | null) => (shown ? rooms.measureLater(key, shown, cache) : undefined),
    [rooms, key, cache],
  );
  return { height: rooms.heightOf(key), contents };
}

/**
 * A number that changes when contents are complete which this device had never shown: what was placed by
 * their guessed heights can be placed again.
 */
export const useFirstHeights = (): number => useRooms((state) => state.firstHeights);

const storageKey = 'ostrel:rooms';
const storedRooms = z.object({ user: z.string(), heights: z.record(z.string(), z.number()) });

/** Enough for two hundred screens at two widths; the least recently seen are dropped. */
const keptAtMost = 800;

/** A screen is complete once no first request has been pending for this long, in milliseconds. */
const calm = 300;

class Rooms {
  readonly #storage: KeyValueStore;
  readonly #tellFirstHeights: () => void;
  #user: string | null = null;
  #heights = new Map<string, number>();
  readonly #toMeasure = new Map<string, Contents>();
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(storage: KeyValueStore, tellFirstHeights: () => void) {
    this.#storage = storage;
    this.#tellFirstHeights = tellFirstHeights;
  }

  heightOf(key: string): number | undefined {
    return this.#ofThisUser().get(key);
  }

  /**
   * Measures all contents together, from when the screen is complete until their heights settle.
   * Returns the function that cancels it.
   */
  measureLater(key: string, contents: Contents, cache: QueryClient): () => void {
    this.#toMeasure.set(key, contents);
    this.#awaitCalm(cache);
    return () => {
      if (this.#toMeasure.get(key) === contents) this.#toMeasure.delete(key);
    };
  }

  #awaitCalm(cache: QueryClient): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => {
      if (isReadingFirst(cache) || this.#measure()) this.#awaitCalm(cache);
      else this.#toMeasure.clear();
    }, calm);
  }

  /** Returns whether any height has changed. */
  #measure(): boolean {
    const heights = this.#ofThisUser();
    const changed = [...this.#toMeasure]
      .map(([key, contents]) => ({ key, height: heightOf(contents) }))
      .filter(({ key, height }) => heights.get(key) !== height);
    if (changed.length === 0) return false;
    const isFirst = changed.some(({ key }) => !heights.has(key));
    for (const { key, height } of changed) {
      // The most recent come last.
      heights.delete(key);
      heights.set(key, height);
    }
    const kept = Object.fromEntries([...heights].slice(-keptAtMost));
    this.#storage.set(storageKey, JSON.stringify({ user: this.#user, heights: kept }));
    if (isFirst) this.#tellFirstHeights();
    return true;
  }

  #ofThisUser(): Map<string, number> {
    const user = userIdOf(getAccessToken());
    if (user !== this.#user) {
      const stored = readStored(this.#storage, storageKey, storedRooms);
      this.#user = user;
      this.#heights = new Map(stored?.user === user ? Object.entries(stored.heights) : []);
    }
    return this.#heights;
  }
}

interface RoomsState {
  rooms: Rooms;
  firstHeights: number;
}

const useRooms = createPlatformStore<RoomsState>(({ storage }, change, current) => ({
  rooms: new Rooms(storage.local, () => change({ firstHeights: current().firstHeights + 1 })),
  firstHeights: 0,
}));

function heightOf(contents: Contents): number {
  const boxes = [...contents.getClientRects()];
  if (boxes.length === 0) return 0;
  const bottom = Math.max(...boxes.map((box) => box.bottom));
  const height = bottom - Math.min(...boxes.map((box) => box.top));
  return Math.round(height * 10) / 10;
}
