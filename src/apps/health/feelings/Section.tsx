/*
 * Draws a titled block of a page, with an optional quiet aside next to the heading and an optional
 * card frame. The title is also the section's accessible name, which makes it a region for screen
 * readers.
 */
import type { ReactNode } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import styles from './feelings.module.css';

interface SectionProps {
  title: string;
  /** A short muted text beside the title. */
  aside?: string;
  /**
   * Adds the card class to the section; plain unless asked for.
   */
  framed?: boolean;
  id?: string;
  children: ReactNode;
}

export function Section({ title, aside, framed = false, id, children }: SectionProps) {
  return (
    <section id={id} className={classes(styles.section, framed && styles.card)} aria-label={title}>
      <div className={styles.head}>
        <h2 className={styles.title}>{title}</h2>
        {aside && <p className={styles.quiet}>{aside}</p>}
      </div>
      {children}
    </section>
  );
}
