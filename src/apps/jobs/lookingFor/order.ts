import { moved } from '#/ui/kit/moved.ts';

interface Entry {
  uuid: string;
  kind: string;
}

/** The reordered list after an entry was dropped on another of its kind; undefined for any other drop. */
export function droppedOn<T extends Entry>(
  entries: readonly T[],
  uuid: string,
  target: string | undefined,
): T[] | undefined {
  const from = entries.findIndex((entry) => entry.uuid === uuid);
  const to = entries.findIndex((entry) => entry.uuid === target);
  const isMove = from >= 0 && from !== to && entries[from]?.kind === entries[to]?.kind;
  return isMove ? moved(entries, from, to) : undefined;
}

/** The entry of the same kind above (-1) or below (1). */
export function neighbourOf(
  entries: readonly Entry[],
  { uuid, kind }: Entry,
  step: -1 | 1,
): string | undefined {
  const ofKind = entries.filter((entry) => entry.kind === kind);
  return ofKind[ofKind.findIndex((entry) => entry.uuid === uuid) + step]?.uuid;
}

export const directions = [
  ['up', -1],
  ['down', 1],
] as const;
