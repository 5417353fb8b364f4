/*
 * Builds lookups over the flat list of categories and answers questions about them: their area,
 * their path, their colour and which can be picked.
 */
import { isUnsaved } from '#/platform/randomId.ts';
import { categoryColors, colorTokens } from '#/ui/theme/tokenReferences.ts';
import type { TimeCategory } from './records.ts';

/** All lists are sorted by path. */
export interface TimeCategoryIndex {
  byId: Map<string, TimeCategory>;
  areas: TimeCategory[];
  children: Map<string, TimeCategory[]>;
}

export function buildCategoryIndex(categories: readonly TimeCategory[]): TimeCategoryIndex {
  const index: TimeCategoryIndex = { byId: new Map(), areas: [], children: new Map() };
  // Sorting a copy first leaves the caller's array alone and puts each list in path order as it is
  // filled.
  for (const category of [...categories].sort((a, b) => a.path.localeCompare(b.path))) {
    const parent = category.parent_id;
    index.byId.set(category.id, category);
    if (parent) index.children.set(parent, [...(index.children.get(parent) ?? []), category]);
    else index.areas.push(category);
  }
  return index;
}

export function areaOf({ byId }: TimeCategoryIndex, id: string): TimeCategory | undefined {
  const category = byId.get(id);
  // A child gives its parent, an area gives itself, and an unknown id gives undefined.
  return byId.get(category?.parent_id ?? '') ?? category;
}

export function pickableCategories({ areas, children }: TimeCategoryIndex): TimeCategory[] {
  // Applied to areas before their children are added, so an archived area takes its children out
  // too.
  const isInUse = (category: TimeCategory) => !category.archived && !isUnsaved(category.id);
  return areas
    .filter(isInUse)
    .flatMap((area) => [area, ...(children.get(area.id) ?? []).filter(isInUse)]);
}

/**
 * The remainder keeps the sign in JavaScript, so 8 is added before the second one: -3 becomes 5,
 * and 10 becomes 2.
 */
export const colorIndexOf = ({ color }: TimeCategory) => ((color % 8) + 8) % 8;

export const colorOfCategory = (category: TimeCategory | undefined) =>
  category ? categoryColors[colorIndexOf(category)] : colorTokens.fgMuted;

export function categoryPathLabel({ byId }: TimeCategoryIndex, id: string | null): string {
  return id ? (byId.get(id)?.path ?? 'Unknown category') : 'Unsorted';
}
