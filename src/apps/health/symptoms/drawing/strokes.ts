/*
 * Turns strokes, whose coordinates are fractions of the picture's side, into points to store and
 * into SVG path data. For an outline, `strokeOutline` paints the strokes in order onto one grid,
 * collects the borders of filled cells as directed edges, and joins these into loops until none
 * are left. Erasers clear cells, so the outline follows what remains visible.
 */
import { simplifyPolyline } from '../../simplifyPolyline.ts';
import type { Stroke, StrokePoint } from './records.ts';

/** The side of the square that pictures and strokes are drawn in. */
export const side = 512;

export const pointText = ({ x, y }: StrokePoint): string =>
  `${(x * side).toFixed(1)},${(y * side).toFixed(1)}`;

/** The points to store, out of all those that the pointer passed. */
export function finishedPoints(points: readonly StrokePoint[]): StrokePoint[] {
  // Drops a point equal to the one before it, so a tap that didn't move ends as one point. The
  // original point travels along with its scaled copy and is what gets returned.
  const moves = points
    .filter(({ x, y }, index) => x !== points[index - 1]?.x || y !== points[index - 1]?.y)
    .map((point) => ({ point, t: point.x * 100, v: point.y * 100 }));
  return simplifyPolyline(moves, 100, 'segment').map(({ point }) => point);
}

const cells = 256;

/** The outline of a drawing, as path data: it is painted onto a grid, whose filled cells are traced. */
export function strokeOutline(strokes: readonly Stroke[]): string {
  if (strokes.length === 0) return '';
  const grid = new Uint8Array(cells * cells);
  for (const { tool, width, points } of strokes) {
    for (const [index, point] of points.entries()) {
      // The first point has none before it and is joined to itself, which paints a dot.
      paint(grid, points[index - 1] ?? point, point, (width * cells) / 2, tool === 'pencil');
    }
  }
  const edges = edgesOf(grid);
  let outline = '';
  for (const start of edges.keys()) {
    // A corner where two cells touch diagonally starts two edges, so it can still be there after
    // one loop.
    while (edges.has(start)) outline += loopText(takeLoop(edges, start));
  }
  return outline;
}

function paint(
  grid: Uint8Array,
  from: StrokePoint,
  to: StrokePoint,
  radius: number,
  fills: boolean,
) {
  const [x0, y0, x1, y1] = [from.x * cells, from.y * cells, to.x * cells, to.y * cells];
  // Clamped to the grid, since a column outside it would write into a neighbouring row.
  const reach = (one: number, other: number) => ({
    first: Math.max(0, Math.floor(Math.min(one, other) - radius)),
    end: Math.min(cells, Math.ceil(Math.max(one, other) + radius)),
  });
  const rows = reach(y0, y1);
  const columns = reach(x0, x1);
  const squaredLength = (x1 - x0) ** 2 + (y1 - y0) ** 2;
  for (let row = rows.first; row < rows.end; row++) {
    for (let column = columns.first; column < columns.end; column++) {
      const x = column + 0.5 - x0;
      const y = row + 0.5 - y0;
      // A dot has length 0; this then stays 0 instead of dividing by it.
      const along = squaredLength && (x * (x1 - x0) + y * (y1 - y0)) / squaredLength;
      const share = Math.min(1, Math.max(0, along));
      if ((x - share * (x1 - x0)) ** 2 + (y - share * (y1 - y0)) ** 2 <= radius ** 2) {
        grid[row * cells + column] = fills ? 1 : 0;
      }
    }
  }
}

/** From each corner of a cell to the next corners, clockwise around the filled cells. */
type Edges = Map<number, number[]>;

const corners = cells + 1;

function edgesOf(grid: Uint8Array): Edges {
  const edges: Edges = new Map();
  const add = (from: number, to: number) => edges.set(from, [...(edges.get(from) ?? []), to]);
  // Only `x` needs a check: column -1 would read the end of the row above, while a row outside the
  // grid reads undefined.
  const isFilled = (x: number, y: number) => x >= 0 && x < cells && grid[y * cells + x] === 1;
  for (let y = 0; y < cells; y++) {
    for (let x = 0; x < cells; x++) {
      if (!isFilled(x, y)) continue;
      // Corners are numbered row by row, 257 to a row: cell (9, 19) has 4892 at its top left and
      // 5149 below that.
      const top = y * corners + x;
      const bottom = top + corners;
      if (!isFilled(x, y - 1)) add(top, top + 1);
      if (!isFilled(x + 1, y)) add(top + 1, bottom + 1);
      if (!isFilled(x, y + 1)) add(bottom + 1, bottom);
      if (!isFilled(x - 1, y)) add(bottom, top);
    }
  }
  return edges;
}

function takeLoop(edges: Edges, start: number): StrokePoint[] {
  const loop = [];
  let corner: number | undefined = start;
  do {
    loop.push({ x: corner % corners, y: Math.floor(corner / corners) });
    const ends: number[] = edges.get(corner) ?? [];
    // With two edges left, `pop` takes one and the corner stays for another loop.
    if (ends.length <= 1) edges.delete(corner);
    corner = ends.pop();
  } while (corner !== undefined && corner !== start);
  return loop;
}

function loopText(loop: StrokePoint[]): string {
  const turns = loop.filter(({ x, y }, index) => {
    const before = loop.at(index - 1) ?? { x, y };
    const after = loop[(index + 1) % loop.length] ?? { x, y };
    // Corners on a straight run are dropped: (10, 19) between (9, 19) and (11, 19) gives 0 on both
    // sides.
    return (x - before.x) * (after.y - y) !== (y - before.y) * (after.x - x);
  });
  const scale = side / cells;
  return turns.length ? `M${turns.map(({ x, y }) => `${x * scale},${y * scale}`).join('L')}Z` : '';
}
