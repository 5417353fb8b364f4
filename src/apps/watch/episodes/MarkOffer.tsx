/*
 * Draws a question with a button to accept and one to decline, and leaves the effect of both to
 * the caller. It keeps no state, so an answered offer stays until the caller hides or removes it.
 */
import type { ReactNode } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import styles from './EpisodesTab.module.css';

interface MarkOfferProps {
  accept: string;
  decline: string;
  /** It has been answered, but keeps its room. */
  hidden?: boolean;
  onAccept: () => void;
  onDecline: () => void;
  children: ReactNode;
}

/** Asks whether to mark several episodes at once. */
export function MarkOffer(props: MarkOfferProps) {
  const { accept, decline, hidden = false, onAccept, onDecline, children } = props;
  return (
    <div className={classes(styles.offer, hidden && styles.answered)}>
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
