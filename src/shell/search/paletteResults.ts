import type { AppSearch, PaletteItem, SearchSource } from '#/ui/app/search.ts';
import { inFixedOrder } from '../fixedOrder.ts';

export interface PaletteGroup {
  id: string;
  label: string;
  items: readonly PaletteItem[];
}

/** An app's results so far; undefined until it has been searched. */
export type AppReport =
  | {
      search: AppSearch;
      actions: readonly PaletteItem[];
      /** What was found for `query`. */
      source: SearchSource | null;
      query: string;
    }
  | 'failed'
  | undefined;

export interface PaletteResults {
  groups: readonly PaletteGroup[];
  /** Whether the apps are still being searched. */
  pending: boolean;
  /** Whether nothing in the apps matches and all searches are done. */
  nothing: boolean;
  /** Whether some of the searches failed. */
  partial: boolean;
}

const paletteGroupLimit = 4;
export const assistantGroupId = 'assistant';

/** The results for a trimmed text, from local items and the apps' results so far. */
export function paletteResults(input: {
  query: string;
  /** Whether the apps have yet to be searched for this query. */
  waiting: boolean;
  recents: readonly PaletteItem[];
  jumps: readonly PaletteItem[];
  reports: readonly AppReport[];
}): PaletteResults {
  const { query, reports } = input;
  const actions = searchActions(reports);
  if (!query) {
    const groups = [
      makePaletteGroup('recent', 'Recent', input.recents),
      makePaletteGroup('do', 'Do', actions),
    ];
    return { groups: groups.flat(), pending: false, nothing: false, partial: false };
  }

  const matches = ({ label }: PaletteItem) => textContains(label, query);
  const sources = inFixedOrder(
    reports.flatMap((report) => (isHere(report) && report.source) || []),
    sourceOrder,
    ({ id }) => id,
  );
  const found = [
    makePaletteGroup('jump', 'Jump to', input.jumps.filter(matches)),
    makePaletteGroup('do', 'Do', actions.filter(matches)),
    ...sources.map(({ id, label, items }) => makePaletteGroup(id, label, items)),
  ].flat();
  const pending =
    input.waiting || reports.includes(undefined) || sources.some((source) => source.loading);
  return {
    groups: [
      ...found,
      ...makePaletteGroup(assistantGroupId, 'Assistant', askItems(query, reports)),
    ],
    pending,
    nothing: found.length === 0 && !pending,
    partial: reports.includes('failed') || sources.some((source) => source.failed),
  };
}

/** The apps' quick actions, in their fixed order. */
export function searchActions(reports: readonly AppReport[]): PaletteItem[] {
  const actions = reports.flatMap((report) => (isHere(report) ? report.actions : []));
  return inFixedOrder(actions, actionOrder, ({ id }) => id);
}

/** A group with the first few items, or no group if there are none. */
function makePaletteGroup(
  id: string,
  label: string,
  items: readonly PaletteItem[],
): PaletteGroup[] {
  return items.length ? [{ id, label, items: items.slice(0, paletteGroupLimit) }] : [];
}

function textContains(text: string, query: string): boolean {
  return text.toLocaleLowerCase().includes(query.toLocaleLowerCase());
}

function askItems(query: string, reports: readonly AppReport[]): PaletteItem[] {
  return reports.flatMap((report) => {
    const question = isHere(report) && report.search.ask?.(query);
    if (!question) return [];
    return {
      ...question,
      id: 'ask',
      kind: 'ask',
      label: `Ask Ostrel “${query}”`,
      hint: 'New chat',
    };
  });
}

function isHere(report: AppReport): report is Exclude<AppReport, 'failed' | undefined> {
  return typeof report === 'object';
}

const sourceOrder = ['pages', 'chats', 'recipes', 'journal', 'watch', 'jobs'];
const actionOrder = [
  'do:new-chat',
  'do:new-page',
  'do:new-recipe',
  'do:scan',
  'do:add-role',
  'do:new-routine',
];
