import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { createContext, type RefCallback, useCallback, useContext, useState } from 'react';
import * as z from 'zod/mini';
import { isReadingFirst } from '#/api/queryCache.ts';
import { getAccessToken, userIdOf } from '#/api/tokens.ts';
import type { KeyValueStore } from '#/platform/platform.ts';
import { createPlatformStore } from '#/platform/platformStore.ts';
import { readStored } from '#/platform/readStored.ts';
import { currentDeviceClass } from '#/ui/kit/useDeviceClass.ts';

/** The route of the screen on view, such as "/medicine/:id": one record's page stands for all. */
export const ScreenContext = createContext('');

/** An element, or the fragment around several. */
interface Contents {
  getClientRects(): Iterable<DOMRect>;
}

interface Room {
  /** In pixels, as its contents were when this device last showed them; undefined before that. */
  height: number | undefined;
  /** The `ref` of the contents. */
  contents: RefCallback<Contents>;
}

/**
 * What waits for its first read keeps the room that its contents took last time, so that nothing
 * below it moves when they come. The name tells it from the screen's other ones.
 */
export function useRoom(name: string): Room {
  const rooms = useRooms();
  const cache = useQueryClient();
  // Asked once: a screen has dozens of rooms, and the browser takes its time to answer.
  const [device] = useState(currentDeviceClass);
  const key = `${device} ${useContext(ScreenContext)} ${name}`;
  const contents = useCallback(
    (shown: Contents | null) => (shown ? rooms.measureLater(key, shown, cache) : undefined),
    [rooms, key, cache],
  );
  return { height: rooms.heightOf(key), contents };
}

const storageKey = 'ostrel:rooms';
const storedRooms = z.object({ user: z.string(), heights: z.record(z.string(), z.number()) });

/** Two hundred screens at two widths; what was not seen for longest is forgotten. */
const keptAtMost = 800;

/** Once nothing has been read for the first time for so long, a screen is complete. */
const calm = 300;

class Rooms {
  readonly #storage: KeyValueStore;
  #user: string | null = null;
  #heights = new Map<string, number>();
  readonly #toMeasure = new Map<string, Contents>();
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(storage: KeyValueStore) {
    this.#storage = storage;
  }

  heightOf(key: string): number | undefined {
    return this.#ofThisUser().get(key);
  }

  /** All at once, from when the screen is complete until they rest; gives how to do without. */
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

  /** Gives whether any has another height than was known. */
  #measure(): boolean {
    const heights = this.#ofThisUser();
    const changed = [...this.#toMeasure]
      .map(([key, contents]) => ({ key, height: heightOf(contents) }))
      .filter(({ key, height }) => heights.get(key) !== height);
    if (changed.length === 0) return false;
    for (const { key, height } of changed) {
      // The latest stand last.
      heights.delete(key);
      heights.set(key, height);
    }
    const kept = Object.fromEntries([...heights].slice(-keptAtMost));
    this.#storage.set(storageKey, JSON.stringify({ user: this.#user, heights: kept }));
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

const useRooms = createPlatformStore(({ storage }) => new Rooms(storage.local));

function heightOf(contents: Contents): number {
  const boxes = [...contents.getClientRects()];
  if (boxes.length === 0) return 0;
  const bottom = Math.max(...boxes.map((box) => box.bottom));
  const height = bottom - Math.min(...boxes.map((box) => box.top));
  return Math.round(height * 10) / 10;
}
