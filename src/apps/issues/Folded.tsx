import { ChevronRight } from 'lucide-react';
import { type MouseEvent, type ReactNode, useState } from 'react';
import styles from './Folded.module.css';

interface FoldedProps {
  label: string;
  children: ReactNode;
}

/** Hides content that few users need. The content is mounted when it is first opened. */
export function Folded({ label, children }: FoldedProps) {
  const [isWanted, setIsWanted] = useState(false);
  return (
    <CollapsibleSection label={label} empty onToggle={() => setIsWanted(true)}>
      {isWanted && children}
    </CollapsibleSection>
  );
}

interface CollapsibleSectionProps extends FoldedProps {
  empty: boolean;
  onToggle?: () => void;
}

/** Collapsed while empty. Its content isn't remounted, so adding the first entry keeps the focus. */
export function CollapsibleSection({ label, empty, onToggle, children }: CollapsibleSectionProps) {
  const [isOpened, setIsOpened] = useState(false);
  const toggle = (event: MouseEvent) => {
    event.preventDefault();
    setIsOpened(!isOpened);
    onToggle?.();
  };
  return (
    <details className={styles.folded} data-folded={empty} open={isOpened || !empty}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: a summary is already a button. */}
      <summary hidden={!empty} onClick={toggle}>
        <ChevronRight size={16} aria-hidden="true" />
        {label}
      </summary>
      {children}
    </details>
  );
}
