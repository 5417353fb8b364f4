import {
  type DropSpot,
  dropSpots,
  nearestSpot,
  neighbourSpot,
  type WidgetSize,
} from './dropSpots.ts';
import type { Offset } from './followPress.ts';
import { gridColumns, gridGap } from './gridRules.ts';

interface MovedWidget {
  /** The keys of all widgets of the grid, in order. */
  keys: readonly string[];
  sizes: readonly WidgetSize[];
  /** The index of the moved widget. */
  from: number;
  gridWidth: number;
}

/** A widget being moved. Everything is measured when it is picked up, so that moving it is fast. */
export class WidgetMove {
  /** The place where it would land now; undefined if it is outside the grid. */
  spot: DropSpot | undefined;
  private readonly widget: MovedWidget;
  private readonly spots: readonly DropSpot[];
  /** In px: the width of a column and its gap. */
  private readonly columnStep: number;
  private readonly start: Offset;

  constructor(widget: MovedWidget) {
    this.widget = widget;
    this.columnStep = (widget.gridWidth + gridGap) / gridColumns;
    this.spots = dropSpots(widget.sizes, widget.from);
    this.spot = this.spots.find(({ index }) => index === widget.from);
    this.start = this.cornerOf(this.spot);
  }

  /** Moves it to this offset from where it was picked up; returns whether its landing place has changed. */
  hold(offset: Offset): boolean {
    const before = this.spot;
    const corner = { x: this.start.x + offset.x, y: this.start.y + offset.y };
    this.spot = this.isOutside(corner)
      ? undefined
      : nearestSpot(this.spots, corner, this.columnStep);
    return this.spot !== before;
  }

  /** Moves it to the next spot in the direction of an arrow key; returns whether there is one. */
  step(key: string): boolean {
    const next = this.spot && neighbourSpot(this.spots, this.spot, key, this.columnStep);
    if (!next) return false;
    this.spot = next;
    return true;
  }

  /** The keys in the order that a drop would give them. */
  order(): string[] {
    const { keys, from } = this.widget;
    if (!this.spot) return [...keys];
    return keys.toSpliced(from, 1).toSpliced(this.spot.index, 0, ...keys.slice(from, from + 1));
  }

  hasMoved(): boolean {
    return this.spot !== undefined && this.spot.index !== this.widget.from;
  }

  position(): string {
    return `position ${(this.spot?.index ?? 0) + 1} of ${this.widget.keys.length}`;
  }

  private cornerOf(spot: DropSpot | undefined): Offset {
    return { x: (spot?.column ?? 0) * this.columnStep, y: spot?.top ?? 0 };
  }

  /** Whether its centre is above or beside the grid. Below the grid, it still lands at the end. */
  private isOutside(corner: Offset): boolean {
    const { sizes, from, gridWidth } = this.widget;
    const { columns = 0, height = 0 } = sizes[from] ?? {};
    const middle = corner.x + (columns * this.columnStep - gridGap) / 2;
    return middle < 0 || middle > gridWidth || corner.y + height / 2 < 0;
  }
}
