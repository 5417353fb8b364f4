import { type DragEvent, useState } from 'react';

/** During a drag the browser reveals only the type of the data, so the id is kept here. */
let draggedId: string | undefined;

/**
 * Spread onto a row, or its handle, to make it draggable as `id` with a data `type`. Keyboard and touch
 * need another way to do the same: a menu, buttons or keys.
 */
export function dragSource(type: string, id: string, enabled = true) {
  if (!enabled) return { draggable: false };
  return {
    draggable: true,
    onDragStart: (event: DragEvent) => {
      // With nested rows, only the innermost is dragged.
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
  /** What is not accepted here is passed on to a surrounding target. */
  accepts?: (id: string) => boolean;
  onDrop: (id: string, side: DropSide) => void;
}

/**
 * Lets the element with the `handlers` accept what `dragSource` sends; `over` is the side being
 * hovered. With nested targets, only the innermost that accepts gets the drop.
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
      // If the drop removes the source from the screen, it never receives `dragend`.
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
