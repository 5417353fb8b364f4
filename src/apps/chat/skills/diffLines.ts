/** A line of both texts, or of one of them. */
export interface DiffLine {
  kind: 'same' | 'active' | 'compared';
  text: string;
}

export type DiffEntry = DiffLine | { kind: 'fold'; lines: DiffLine[] };

/** Both texts line by line. Between two common lines, those of the compared text come first. */
export function diffLines(active: string | null, compared: string | null): DiffLine[] {
  const sides = { active: linesOf(active), compared: linesOf(compared) };
  const places = { active: 0, compared: 0 };
  const entries: DiffLine[] = [];
  /** If no common line follows, up to the end. */
  const takeUpTo = (common?: string) => {
    for (const kind of ['compared', 'active'] as const) {
      const lines = sides[kind];
      const end = common === undefined ? lines.length : lines.indexOf(common, places[kind]);
      for (const text of lines.slice(places[kind], end)) entries.push({ kind, text });
      places[kind] = end + 1;
    }
  };
  for (const text of commonLines(sides.active, sides.compared)) {
    takeUpTo(text);
    entries.push({ kind: 'same', text });
  }
  takeUpTo();
  return entries;
}

const linesOf = (text: string | null) => (text ? text.split(/\r?\n/) : []);

function commonLines(a: string[], b: string[]): string[] {
  const shorter = Math.min(a.length, b.length);
  let head = 0;
  while (head < shorter && a[head] === b[head]) head += 1;
  let tail = 0;
  while (tail < shorter - head && a.at(-1 - tail) === b.at(-1 - tail)) tail += 1;
  // As numbers, since every line is compared with every other, which is slow for similar texts.
  const numbers = new Map(a.map((line, at) => [line, at]));
  const middle = (lines: string[]) =>
    lines.slice(head, lines.length - tail).map((line) => numbers.get(line) ?? -1);
  const common = lcsLines(middle(a), middle(b)).map((at) => a[at] ?? '');
  return [...a.slice(0, head), ...common, ...a.slice(a.length - tail)];
}

/** A longest common subsequence by Hirschberg's method, which needs memory for one row only. */
function lcsLines(a: number[], b: number[]): number[] {
  const linesOfB = new Set(b);
  if (!a.some((line) => linesOfB.has(line))) return [];
  if (a.length === 1) return a;
  const first = a.slice(0, Math.floor(a.length / 2));
  const second = a.slice(first.length);
  const forwards = lcsLengths(first, b);
  const backwards = lcsLengths([...second].reverse(), [...b].reverse());
  const sums = forwards.map((length, k) => length + (backwards[b.length - k] ?? 0));
  // The first of equal sums decides which of two swapped lines counts as unchanged.
  const split = sums.indexOf(sums.reduce((most, sum) => Math.max(most, sum)));
  return [...lcsLines(first, b.slice(0, split)), ...lcsLines(second, b.slice(split))];
}

/** At index j: the length of the longest common subsequence of `a` and the first j lines of `b`. */
function lcsLengths(a: number[], b: number[]): Uint32Array {
  const row = new Uint32Array(b.length + 1);
  for (const line of a) {
    let diagonal = 0;
    for (let j = 0; j < b.length; j += 1) {
      const above = row[j + 1] ?? 0;
      row[j + 1] = line === b[j] ? diagonal + 1 : Math.max(row[j] ?? 0, above);
      diagonal = above;
    }
  }
  return row;
}

/** Folds all but the first and last lines of each longer run of common lines. */
export function collapseSameRuns(entries: DiffLine[]): DiffEntry[] {
  return runsOf(entries, ({ kind }) => kind).flatMap((run): DiffEntry[] =>
    run[0].kind === 'same' && run.length > 2
      ? [run[0], { kind: 'fold', lines: run.slice(1, -1) }, ...run.slice(-1)]
      : run,
  );
}

/** Splits a list wherever the key changes. */
export function runsOf<T>(entries: T[], keyOf: (entry: T) => unknown): [T, ...T[]][] {
  const runs: [T, ...T[]][] = [];
  for (const entry of entries) {
    const run = runs.at(-1);
    if (run && keyOf(run[0]) === keyOf(entry)) run.push(entry);
    else runs.push([entry]);
  }
  return runs;
}
