import { X } from 'lucide-react';
import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useRef,
  useState,
} from 'react';
import { Link } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import styles from './ToastProvider.module.css';

/** Beside the message stands "Undo" for a function, or a link. What it returns takes that toast away. */
type ShowToast = (message: string, offer?: (() => void) | ToastLink) => () => void;

export interface ToastLink {
  /** "View" */
  label: string;
  to: string;
  /** Names the cross beside it: "Dismiss saved message". */
  dismissLabel: string;
}

interface Toast {
  id: number;
  message: string;
  undo?: (() => void) | undefined;
  link?: ToastLink | undefined;
}

const ToastContext = createContext<ShowToast>(() => () => {});

/** Gives the function that says what has happened, in the one notice of the page around. */
export const useToast = (): ShowToast => useContext(ToastContext);

export interface ToastProviderProps {
  /** For how many ms a notice stays while nobody is at it. */
  shownFor?: number;
  children: ReactNode;
}

/**
 * Holds at most one notice, which goes by itself: a new one takes the place of the last. What can
 * still be undone after a while, or may fail to be, is an `UndoNotice`.
 */
export function ToastProvider({ shownFor = 6000, children }: ToastProviderProps) {
  const [toast, setToast] = useState<Toast | null>(null);
  const count = useRef(0);
  const show = useCallback<ShowToast>((message, offer) => {
    count.current += 1;
    const id = count.current;
    setToast({ id, message, ...(typeof offer === 'function' ? { undo: offer } : { link: offer }) });
    return () => setToast((shown) => (shown?.id === id ? null : shown));
  }, []);
  const hide = useCallback(() => setToast(null), []);

  return (
    <ToastContext value={show}>
      {children}
      {/* Always there, so that a notice in it is announced. */}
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
      <span className={styles.message}>
        {toast.message}
        {toast.link && (
          <>
            {' · '}
            <Link to={toast.link.to} onClick={onHide}>
              {toast.link.label}
            </Link>
          </>
        )}
      </span>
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
      {toast.link ? (
        <IconButton label={toast.link.dismissLabel} onClick={onHide}>
          <X size={16} aria-hidden="true" />
        </IconButton>
      ) : (
        <Button variant="ghost" size="sm" onClick={onHide}>
          Dismiss
        </Button>
      )}
    </div>
  );
}
