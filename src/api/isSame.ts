import { randomId } from '#/platform/randomId.ts';

const files = new WeakMap<Blob, string>();

/** Two files are the same only if they are one object. */
function nameOf(file: Blob): string {
  const name = files.get(file) ?? randomId();
  files.set(file, name);
  return name;
}

/** The same text for values that are the same, whatever the order of their fields. */
export const hashOf = (value: unknown): string =>
  JSON.stringify([value], (_field, part) => {
    if (part instanceof Blob) return nameOf(part);
    if (typeof part !== 'object' || part === null || Array.isArray(part)) return part;
    return Object.fromEntries(
      Object.entries(part).sort(([one], [other]) => (one < other ? -1 : 1)),
    );
  });

/** Compares as JSON does: a missing field equals an undefined one. */
export const isSame = (one: unknown, other: unknown): boolean =>
  one === other || hashOf(one) === hashOf(other);

/** The files in something, however deep. */
export function filesIn(value: unknown): Blob[] {
  if (value instanceof Blob) return [value];
  return typeof value === 'object' && value !== null ? Object.values(value).flatMap(filesIn) : [];
}
