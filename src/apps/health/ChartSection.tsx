import type { ReactNode } from 'react';
import styles from './ChartSection.module.css';

export interface ChartSectionProps {
  /** Makes the section a named region. */
  label?: string;
  heading: ReactNode;
  /** Muted, after the heading. */
  note?: ReactNode;
  /** A figure or a control at the end of the heading's line. */
  end?: ReactNode;
  children: ReactNode;
}

/** One section of a page about a reading or a drink. */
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

/** Muted text after a figure: its unit, its time, or what it is compared with. */
export function Muted({ children }: { children: ReactNode }) {
  return <span className={styles.note}>{children}</span>;
}
