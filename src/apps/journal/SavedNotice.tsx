import { X } from 'lucide-react';
import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import styles from './journal.module.css';

/** Closes itself after six seconds. */
export function SavedNotice({ onClose, children }: { onClose: () => void; children?: ReactNode }) {
  const close = useEffectEvent(onClose);
  useEffect(() => {
    const timer = setTimeout(() => close(), 6000);
    return () => clearTimeout(timer);
  }, []);
  return (
    <div role="status" className={styles.saved}>
      <span>Saved to your journal{children}</span>
      <IconButton label="Dismiss saved message" onClick={onClose}>
        <X size={16} aria-hidden="true" />
      </IconButton>
    </div>
  );
}
