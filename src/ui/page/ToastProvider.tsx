import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useRef,
  useState,
} from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import styles from './ToastProvider.module.css';

/** `undo` adds an "Undo" button. */
type ShowToast = (message: string, undo?: () => void) => void;

interface Toast {
  id: number;
  message: string;
  undo?: (() => void) | undefined;
}

const ToastContext = createContext<ShowToast>(() => {});

/** Returns the function that shows a message in the toast of the surrounding page. */
export const useToast = (): ShowToast => useContext(ToastContext);

export interface ToastProviderProps {
  /** In ms: how long a toast is shown while it has neither pointer nor focus. */
  shownFor?: number;
  children: ReactNode;
}

/**
 * Shows at most one toast, which disappears by itself: a new one replaces the last. For something that
 * can still be undone later, or whose undoing may fail, use `UndoNotice`.
 */
export function ToastProvider({ shownFor = 6000, children }: ToastProviderProps) {
  const [toast, setToast] = useState<Toast | null>(null);
  const count = useRef(0);
  const show = useCallback<ShowToast>((message, undo) => {
    count.current += 1;
    setToast({ id: count.current, message, undo });
  }, []);
  const hide = useCallback(() => setToast(null), []);

  return (
    <ToastContext value={show}>
      {children}
      {/* Always rendered, so that a message in it is announced. */}
      <div role="status" className={styles.place}>
        {toast && <ToastLine key={toast.id} toast={toast} shownFor={shownFor} onHide={hide} />}
      </div>
    </ToastContext>
  );
}

interface ToastLineProps {
  toast: Toast;
  shownFor: number;
  onHide: () => void;
}

function ToastLine({ toast, shownFor, onHide }: ToastLineProps) {
  const [pointed, setPointed] = useState(false);
  const [focused, setFocused] = useState(false);
  const held = pointed || focused;

  useEffect(() => {
    if (held) return;
    const timer = setTimeout(onHide, shownFor);
    return () => clearTimeout(timer);
  }, [held, shownFor, onHide]);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only notices that it is being read.
    <div
      className={styles.toast}
      onPointerEnter={() => setPointed(true)}
      onPointerLeave={() => setPointed(false)}
      onFocus={() => setFocused(true)}
      onBlur={(event) => setFocused(event.currentTarget.contains(event.relatedTarget))}
    >
      <span className={styles.message}>{toast.message}</span>
      {toast.undo && (
        <Button
          variant="ghost"
          size="sm"
          onClick={() => {
            onHide();
            toast.undo?.();
          }}
        >
          Undo
        </Button>
      )}
      <Button variant="ghost" size="sm" onClick={onHide}>
        Dismiss
      </Button>
    </div>
  );
}
