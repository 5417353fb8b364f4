import type { ReactNode } from 'react';
import styles from './ChartSection.module.css';

export interface ChartSectionProps {
  /** Makes it a named region. */
  label?: string;
  heading: ReactNode;
  /** Muted, after the heading. */
  note?: ReactNode;
  /** The section's one figure, or a control, at the end of the heading's line. */
  end?: ReactNode;
  children: ReactNode;
}

/** One part of a page about a reading or a drink. */
export function ChartSection({ label, heading, note, end, children }: ChartSectionProps) {
  return (
    <section className={styles.section} aria-label={label}>
      <header>
        <h2>
          {heading} {note && <span className={styles.note}>{note}</span>}
        </h2>
        {end && <div className={styles.end}>{end}</div>}
      </header>
      {children}
    </section>
  );
}

/** What follows a figure: its unit, its time, what it is measured against. */
export function Muted({ children }: { children: ReactNode }) {
  return <span className={styles.note}>{children}</span>;
}
