import type { ReactNode } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import styles from './SectionCard.module.css';

export interface SectionCardProps {
  title?: ReactNode;
  /** The title's id, which makes the title the card's accessible name. */
  titleId?: string;
  /** The accessible name of a card that isn't named by its title. */
  label?: string;
  /** Shown at the end of the title's row. */
  action?: ReactNode;
  /** Lets rows of `sectionList.module.css` extend from edge to edge. */
  flush?: boolean;
  className?: string | undefined;
  /** It is on its way: nothing can be done with it yet. */
  inert?: boolean | undefined;
  children?: ReactNode;
}

/** A section of a page, in a card. */
export function SectionCard({
  title,
  titleId,
  label,
  action,
  flush = false,
  className,
  inert,
  children,
}: SectionCardProps) {
  return (
    <section
      className={classes(styles.card, className)}
      aria-labelledby={title ? titleId : undefined}
      aria-label={titleId ? undefined : label}
      inert={inert}
    >
      {(title || action) && (
        <div className={styles.header}>
          {title ? (
            <h2 id={titleId} className={styles.title}>
              {title}
            </h2>
          ) : (
            <span />
          )}
          {action}
        </div>
      )}
      <div className={flush ? styles.flushBody : styles.body}>{children}</div>
    </section>
  );
}
