import { useDraggable } from '@dnd-kit/core';
import { createContext, type ReactNode, type SyntheticEvent, useMemo } from 'react';

interface Hold {
  /** The id of the text that says how to move a widget by keys. */
  describedBy: string | undefined;
  /** Given the press on a widget that may become a move. */
  hold: (event: SyntheticEvent<HTMLElement>) => void;
}

export const HoldContext = createContext<Hold>({ describedBy: undefined, hold: () => {} });

/**
 * Lets the widgets inside be held and moved. To the drag and drop they are one thing, as it draws
 * everything it knows anew whenever something is picked up or dropped.
 */
export function Holdable({ children }: { children: ReactNode }) {
  const { attributes, listeners, setNodeRef } = useDraggable({ id: 'widget' });
  const describedBy = attributes['aria-describedby'];
  const value = useMemo<Hold>(
    () => ({
      describedBy,
      hold: (event) => {
        setNodeRef(event.currentTarget);
        listeners?.[listenerNames[event.type] ?? '']?.(event);
      },
    }),
    [describedBy, listeners, setNodeRef],
  );
  return <HoldContext value={value}>{children}</HoldContext>;
}

const listenerNames: Readonly<Record<string, string>> = {
  mousedown: 'onMouseDown',
  touchstart: 'onTouchStart',
  keydown: 'onKeyDown',
};
