import { type DragEvent, useState } from 'react';

/** While a drag hovers, the browser tells only the type of what it carries; so its id is kept here. */
let draggedId: string | undefined;

/**
 * Spread onto a row, or its handle, to let it be dragged as `id` under a data `type`. Keyboard and
 * touch need another way to the same move: a menu, buttons or keys.
 */
export function dragSource(type: string, id: string, enabled = true) {
  if (!enabled) return { draggable: false };
  return {
    draggable: true,
    onDragStart: (event: DragEvent) => {
      // Of rows within rows, only the innermost is meant.
      event.stopPropagation();
      event.dataTransfer.setData(type, id);
      event.dataTransfer.effectAllowed = 'move';
      draggedId = id;
    },
    onDragEnd: () => {
      draggedId = undefined;
    },
  };
}

/** The upper or the lower half of a target. */
export type DropSide = 'before' | 'after';

interface DropTarget {
  type: string;
  /** What is refused here goes on to a target around this one. */
  accepts?: (id: string) => boolean;
  onDrop: (id: string, side: DropSide) => void;
}

/**
 * Lets the element that gets the `handlers` take what `dragSource` sends; `over` is the side on which
 * it hovers. Of targets within targets, the innermost that accepts has it alone.
 */
export function useDropTarget({ type, accepts, onDrop }: DropTarget) {
  const [over, setOver] = useState<DropSide>();
  const takes = (event: DragEvent, id: string | undefined) =>
    !event.isDefaultPrevented() &&
    event.dataTransfer.types.includes(type) &&
    (!accepts || (id !== undefined && accepts(id)));

  const hover = (event: DragEvent) => {
    if (!takes(event, draggedId)) return setOver(undefined);
    event.preventDefault();
    setOver(sideOf(event));
  };
  const handlers = {
    onDragEnter: hover,
    onDragOver: hover,
    onDragLeave: ({ currentTarget, relatedTarget }: DragEvent) => {
      const staysInside = relatedTarget instanceof Node && currentTarget.contains(relatedTarget);
      if (!staysInside) setOver(undefined);
    },
    onDrop: (event: DragEvent) => {
      setOver(undefined);
      // A source that this drop takes off the screen never hears that its drag has ended.
      draggedId = undefined;
      const id = event.dataTransfer.getData(type);
      if (!id || !takes(event, id)) return;
      event.preventDefault();
      onDrop(id, sideOf(event));
    },
  };
  return { over, handlers };
}

function sideOf({ currentTarget, clientY }: DragEvent): DropSide {
  const { top, height } = currentTarget.getBoundingClientRect();
  return clientY < top + height / 2 ? 'before' : 'after';
}
