import { gridColumns } from './gridRules.ts';

/** A widget's size on the grid: its columns, and its height in px including the gap below. */
export interface WidgetSize {
  columns: number;
  height: number;
}

interface Place {
  column: number;
  top: number;
}

/** A place where a moved widget can land, and the index it would get in the list. */
export interface DropSpot extends Place {
  index: number;
}

/**
 * All places where a widget can land. The grid puts each widget, in list order, into the first free
 * place. So its place depends only on its index and on the widgets before it.
 */
export function dropSpots(sizes: readonly WidgetSize[], moved: number): DropSpot[] {
  const size = sizes[moved];
  if (!size) return [];
  const before = new FilledGrid();
  const spots: DropSpot[] = [{ index: 0, ...before.firstFreePlace(size) }];
  for (const [position, other] of sizes.toSpliced(moved, 1).entries()) {
    const otherPlace = before.add(other);
    const place = before.firstFreePlace(size);
    const index = position + 1;
    const last = spots.at(-1);
    if (last?.top !== place.top || last.column !== place.column) {
      spots.push({ index, ...place });
      continue;
    }
    // Several indexes lead to this place: prefer the current one, or else the one in reading order.
    const readsInOrder = last.index === position && comesBefore(otherPlace, place);
    if (index === moved || (last.index !== moved && readsInOrder)) last.index = index;
  }
  return spots;
}

/** The spot nearest to a point on the grid; `columnStep` is the width of a column and its gap in px. */
export function nearestSpot(
  spots: readonly DropSpot[],
  point: { x: number; y: number },
  columnStep: number,
): DropSpot | undefined {
  const distance = ({ column, top }: DropSpot) =>
    Math.hypot(column * columnStep - point.x, top - point.y);
  return spots.toSorted((one, other) => distance(one) - distance(other))[0];
}

/** The next spot from `from` in the direction of an arrow key. */
export function neighbourSpot(
  spots: readonly DropSpot[],
  from: DropSpot,
  key: string,
  columnStep: number,
): DropSpot | undefined {
  const steps = spots.flatMap((spot) => {
    const x = (spot.column - from.column) * columnStep;
    const y = spot.top - from.top;
    const [along, aside] =
      key === 'ArrowRight'
        ? [x, y]
        : key === 'ArrowLeft'
          ? [-x, y]
          : key === 'ArrowDown'
            ? [y, x]
            : [-y, x];
    // Prefer a spot straight ahead over a nearer one to the side.
    return along > 0 ? { spot, effort: along + 3 * Math.abs(aside) } : [];
  });
  return steps.sort((one, other) => one.effort - other.effort)[0]?.spot;
}

/** A grid that is filled with one widget after another. */
class FilledGrid {
  private readonly taken: (Place & WidgetSize)[] = [];
  /** The possible top positions: the top of the grid and the bottom of each widget, except in full rows. */
  private tops = [0];

  /** The topmost free place, and the leftmost one there. */
  firstFreePlace({ columns, height }: WidgetSize): Place {
    for (const top of this.tops) {
      const busy = this.busyColumns(top, height);
      for (let column = 0; column + columns <= gridColumns; column += 1) {
        if (!(busy & (columnMask(columns) << column))) return { column, top };
      }
    }
    return { column: 0, top: 0 };
  }

  add(size: WidgetSize): Place {
    const place = this.firstFreePlace(size);
    this.taken.push({ ...place, ...size });
    this.tops = [...new Set([...this.tops, place.top + size.height])]
      .filter((top) => this.busyColumns(top, 1) !== columnMask(gridColumns))
      .sort((one, other) => one - other);
    return place;
  }

  /** A bit mask of the columns that are occupied between `top` and `top + height`. */
  private busyColumns(top: number, height: number): number {
    let busy = 0;
    for (const other of this.taken) {
      if (other.top < top + height && other.top + other.height > top) {
        busy |= columnMask(other.columns) << other.column;
      }
    }
    return busy;
  }
}

const columnMask = (columns: number) => (1 << columns) - 1;

function comesBefore(one: Place, other: Place): boolean {
  return one.top < other.top || (one.top === other.top && one.column < other.column);
}
