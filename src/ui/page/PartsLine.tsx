import { classes } from '#/ui/kit/classes.ts';
import styles from './PartsLine.module.css';
import rows from './sectionList.module.css';

export interface PartsLineProps {
  parts: (string | false | 0 | null | undefined)[];
  /** Instead of dots. */
  commas?: boolean;
}

/** A row's second line. It wraps between its parts, and no line begins or ends with a dot. */
export function PartsLine({ parts, commas = false }: PartsLineProps) {
  const shown = parts.filter((part) => part);
  return (
    <span className={classes(rows.sectionRowMeta, commas && styles.commas)}>
      {shown.map((part, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two parts can have the same text.
        <span key={index} className={styles.part}>
          {index > 0 && !commas && <span className={styles.dot}> · </span>}
          {part}
          {commas && index < shown.length - 1 && ', '}
        </span>
      ))}
    </span>
  );
}
