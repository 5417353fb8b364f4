import styles from './SectionAnchors.module.css';

interface SectionAnchorsProps {
  label: string;
  /** Each `id` belongs to an element on the page. */
  sections: readonly { id: string; label: string }[];
}

/** A row of links to the sections of a long page. */
export function SectionAnchors({ label, sections }: SectionAnchorsProps) {
  return (
    <nav aria-label={label} className={styles.anchors}>
      {sections.map((section) => (
        <a key={section.id} href={`#${section.id}`}>
          {section.label}
        </a>
      ))}
    </nav>
  );
}
