import { createContext, type ReactNode, useContext, useState } from 'react';
import { createPortal } from 'react-dom';
import { savedOrSafe } from '#/api/waiting.ts';
import { UndoNotice } from '#/ui/page/UndoNotice.tsx';

export interface UndoAction {
  label: string;
  /** Resolves to whether it succeeded. */
  run: () => Promise<boolean>;
}

const Offer = createContext<(action: UndoAction | null) => void>(() => {});

/** Shows an action in the nearest undo bar, replacing the previous one. Null clears the bar. */
export const useUndoBar = () => useContext(Offer);

export function UndoBar({ children }: { children: ReactNode }) {
  const [action, setAction] = useState<UndoAction | null>(null);
  const [isRunning, setRunning] = useState(false);
  const [failed, setFailed] = useState<UndoAction>();

  const undo = async (held: UndoAction) => {
    setRunning(true);
    setFailed(undefined);
    const succeeded = await savedOrSafe(held.run());
    setRunning(false);
    if (succeeded) setAction((newest) => (newest === held ? null : newest));
    else setFailed(held);
  };

  return (
    <Offer value={setAction}>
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
