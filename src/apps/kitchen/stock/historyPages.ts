import { newestFirst, type StockEvent } from './records.ts';

/** The events, newest first. Years of them are megabytes, so each page stays unparsed until it is visible. */
export interface HistoryPages {
  /**
   * As bytes, which a worker can transfer without copying. A `Uint8Array` would have each byte as a field, and after
   * a save the fields of all that was read are looked through.
   */
  pages: ArrayBuffer[];
  count: number;
  /** The ingredients of all events, without duplicates. */
  ingredients: Pick<StockEvent, 'ingredient_id'>[];
}

const pageSize = 200;

/** @param answer the body of the server's response */
export async function toHistoryPages(answer: Blob): Promise<HistoryPages> {
  const { data }: { data?: StockEvent[] } = JSON.parse(await answer.text());
  const events = newestFirst(data ?? []);
  const keys = new Set(events.map((event) => event.ingredient_id));
  return {
    pages: Array.from(
      { length: Math.ceil(events.length / pageSize) },
      (_, page) =>
        new TextEncoder().encode(
          JSON.stringify(events.slice(page * pageSize, (page + 1) * pageSize)),
        ).buffer,
    ),
    count: events.length,
    ingredients: [...keys].map((ingredient_id) => ({ ingredient_id })),
  };
}

/** How many pages contain the first `count` events. */
export const pagesFor = (count: number): number => Math.ceil(count / pageSize);

export const textOfPages = (pages: HistoryPages['pages']): string =>
  `[${pages.map((page) => new TextDecoder().decode(page)).join()}]`;

export const eventsOfText = (text: string): StockEvent[] => JSON.parse(text).flat();
