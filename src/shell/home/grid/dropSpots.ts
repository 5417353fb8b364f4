import { gridColumns } from './gridRules.ts';

/** What a widget takes of the grid: columns, and pixels with the gap below. */
export interface WidgetSize {
  columns: number;
  height: number;
}

interface Place {
  column: number;
  top: number;
}

/** A place where a moved widget can land, and its position in the list there. */
export interface DropSpot extends Place {
  index: number;
}

/**
 * All places where one widget can land. The grid gives every widget, in list order, the first free
 * place, so its position in the list decides, and only the widgets before it matter.
 */
export function dropSpots(sizes: readonly WidgetSize[], moved: number): DropSpot[] {
  const size = sizes[moved];
  if (!size) return [];
  const taken: (Place & WidgetSize)[] = [];
  const spots: DropSpot[] = [{ index: 0, ...firstFreePlace(taken, size) }];
  for (const [before, other] of sizes.toSpliced(moved, 1).entries()) {
    const otherPlace = firstFreePlace(taken, other);
    taken.push({ ...otherPlace, ...other });
    const index = before + 1;
    const place = firstFreePlace(taken, size);
    const last = spots.at(-1);
    if (!last || last.top !== place.top || last.column !== place.column) {
      spots.push({ index, ...place });
    } else if (
      index === moved ||
      (last.index !== moved && last.index === before && comesBefore(otherPlace, place))
    ) {
      // Several positions lead to this place: the present one wins, else the one that reads in order.
      last.index = index;
    }
  }
  return spots;
}

/** The spot nearest to a point of the grid; a column is `columnStep` pixels wide with its gap. */
export function nearestSpot(
  spots: readonly DropSpot[],
  point: { x: number; y: number },
  columnStep: number,
): DropSpot | undefined {
  const distance = ({ column, top }: DropSpot) =>
    Math.hypot(column * columnStep - point.x, top - point.y);
  return spots.toSorted((one, other) => distance(one) - distance(other))[0];
}

/** The next spot from here in the direction of an arrow key. */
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
    // Straight ahead counts for more than near by.
    return along > 0 ? { spot, effort: along + 3 * Math.abs(aside) } : [];
  });
  return steps.sort((one, other) => one.effort - other.effort)[0]?.spot;
}

/** The top-most place that is free, and there the left-most. */
function firstFreePlace(taken: readonly (Place & WidgetSize)[], size: WidgetSize): Place {
  const columns = (1 << size.columns) - 1;
  // A widget starts at the top or right below another one.
  const tops = [0, ...taken.map(({ top, height }) => top + height)].sort((a, b) => a - b);
  for (const top of tops) {
    let busy = 0;
    for (const other of taken) {
      if (other.top < top + size.height && other.top + other.height > top) {
        busy |= ((1 << other.columns) - 1) << other.column;
      }
    }
    for (let column = 0; column + size.columns <= gridColumns; column += 1) {
      if (!(busy & (columns << column))) return { column, top };
    }
  }
  return { column: 0, top: 0 };
}

function comesBefore(one: Place, other: Place): boolean {
  return one.top < other.top || (one.top === other.top && one.column < other.column);
}
