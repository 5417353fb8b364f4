import { createContext, type ReactNode, useContext, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { savedOrSafe } from '#/api/waiting.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { UndoNotice } from '#/ui/page/UndoNotice.tsx';

export interface UndoAction {
  label: string;
  /** Resolves to whether it succeeded. */
  run: () => Promise<boolean>;
}

type OfferUndo = (action: UndoAction | null) => () => boolean;
const Offer = createContext<OfferUndo>(() => () => false);

/**
 * Shows an action in the nearest undo bar, replacing the previous one. Null clears the bar for something new. What
 * this returns tells whether that is still the last: its answer may come after that of a later one.
 */
export const useUndoBar = () => useContext(Offer);

export function UndoBar({ children }: { children: ReactNode }) {
  const [action, setAction] = useState<UndoAction | null>(null);
  const [isRunning, setRunning] = useState(false);
  const [failed, setFailed] = useState<UndoAction>();
  const turns = useRef(0);
  const offer = useStableCallback((next: UndoAction | null) => {
    setAction(next);
    const turn = ++turns.current;
    return () => turn === turns.current;
  });

  const undo = async (held: UndoAction) => {
    setRunning(true);
    setFailed(undefined);
    const succeeded = await savedOrSafe(held.run());
    setRunning(false);
    if (succeeded) setAction((newest) => (newest === held ? null : newest));
    else setFailed(held);
  };

  return (
    <Offer value={offer}>
      {children}
      {/* In a portal: inside a widget, it would be covered by the widgets that follow. */}
      {action &&
        createPortal(
          <UndoNotice
            floating
            pending={isRunning}
            canDismiss={!isRunning}
            failed={failed === action}
            onUndo={() => undo(action)}
            onDismiss={() => setAction(null)}
          >
            {action.label}
          </UndoNotice>,
          document.querySelector('main') ?? document.body,
        )}
    </Offer>
  );
}
