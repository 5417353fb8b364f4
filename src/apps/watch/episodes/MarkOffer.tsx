import type { ReactNode } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import styles from './EpisodesTab.module.css';

interface MarkOfferProps {
  accept: string;
  decline: string;
  onAccept: () => void;
  onDecline: () => void;
  children: ReactNode;
}

/** Asks whether to mark several episodes at once. */
export function MarkOffer({ accept, decline, onAccept, onDecline, children }: MarkOfferProps) {
  return (
    <div className={styles.offer}>
      <p role="status">{children}</p>
      <Button size="sm" onClick={onAccept}>
        {accept}
      </Button>
      <Button size="sm" variant="ghost" onClick={onDecline}>
        {decline}
      </Button>
    </div>
  );
}
