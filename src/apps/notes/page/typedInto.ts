/**
 * A text that was changed on another device, with what was typed here in its earlier version. Undefined if what was
 * deleted here is no longer as it was.
 */
export function typedInto(theirs: string, before: string, mine: string): string | undefined {
  const typed = changeOf(before, mine);
  const from = placeIn(theirs, before, typed.from);
  const deleted = before.slice(typed.from, typed.to);
  if (!theirs.startsWith(deleted, from)) return undefined;
  return theirs.slice(0, from) + typed.text + theirs.slice(from + deleted.length);
}

/** The part that differs. */
function changeOf(before: string, after: string) {
  const shorter = Math.min(before.length, after.length);
  let from = 0;
  while (from < shorter && before[from] === after[from]) from += 1;
  let end = 0;
  while (end < shorter - from && before.at(-1 - end) === after.at(-1 - end)) end += 1;
  return { from, to: before.length - end, text: after.slice(from, after.length - end) };
}

/** Where a place of the earlier text is now: in the same line or, if that can't be told, behind what has changed. */
function placeIn(theirs: string, before: string, place: number): number {
  const { from, to, text } = changeOf(before, theirs);
  if (place < from) return place;
  if (place >= to) return place + theirs.length - before.length;
  const start = before.slice(0, place).lastIndexOf('\n') + 1;
  const line = `\n${before.slice(start).split('\n', 1)[0]}\n`;
  const now = `\n${theirs}\n`;
  const isThere = now.includes(line) && now.indexOf(line) === now.lastIndexOf(line);
  return isThere ? now.indexOf(line) + place - start : from + text.length;
}
